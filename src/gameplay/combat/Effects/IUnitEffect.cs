namespace Orrery.Gameplay;

/// <summary>An effect that a unit shows at a moment of its life.</summary>
public interface IUnitEffect : IComponentStatic
{
    /// <summary>Seconds.</summary>
    float Duration { get; }
    Tessform? ViewSource { get; }
}
