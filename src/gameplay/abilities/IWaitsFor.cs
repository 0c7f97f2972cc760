namespace Orrery.Gameplay;

/// <summary>A system that activates perks or elixirs with this condition. Conditions without such a system have no effect.</summary>
public interface IWaitsFor<TCondition>
    where TCondition : struct, IComponentStatic;
