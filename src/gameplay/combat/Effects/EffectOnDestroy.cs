namespace Orrery.Gameplay;

/// <summary>Shown when the unit dies.</summary>
public struct EffectOnDestroy : IUnitEffect
{
    /// <summary>Seconds.</summary>
    public float duration;
    public Tessform? viewSource;

    public readonly float Duration => duration;
    public readonly Tessform? ViewSource => viewSource;
}
