namespace Orrery.Gameplay;

/// <summary>Shown when the unit is hit.</summary>
public struct EffectOnHit : IUnitEffect
{
    /// <summary>Seconds.</summary>
    public float duration;
    public Tessform? viewSource;

    public readonly float Duration => duration;
    public readonly Tessform? ViewSource => viewSource;
}
