namespace Orrery.Gameplay;

/// <summary>A system that lets those perks or elixirs act which have this condition. Without one they never would.</summary>
public interface IWaitsFor<TCondition>
    where TCondition : struct, IComponentStatic;
