namespace Orrery.Gameplay;

/// <summary>Shown when the zone is captured.</summary>
public struct EffectOnCatch : IUnitEffect
{
    /// <summary>Seconds.</summary>
    public float duration;
    public Tessform? viewSource;

    public readonly float Duration => duration;
    public readonly Tessform? ViewSource => viewSource;
}
