namespace Orrery.Gameplay;

/// <summary>An effect that a unit shows on a certain event.</summary>
public interface IUnitEffect : IComponentStatic
{
    /// <summary>Seconds.</summary>
    float Duration { get; }
    Tessform? ViewSource { get; }
}
