namespace Orrery.Gameplay;

/// <summary>Shown when the unit is healed.</summary>
public struct EffectOnHeal : IUnitEffect
{
    /// <summary>Seconds.</summary>
    public float duration;
    public Tessform? viewSource;

    public readonly float Duration => duration;
    public readonly Tessform? ViewSource => viewSource;
}
