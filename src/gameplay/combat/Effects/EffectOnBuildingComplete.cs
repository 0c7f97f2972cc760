namespace Orrery.Gameplay;

/// <summary>Shown when the building is finished.</summary>
public struct EffectOnBuildingComplete : IUnitEffect
{
    /// <summary>Seconds.</summary>
    public float duration;
    public Tessform? viewSource;

    public readonly float Duration => duration;
    public readonly Tessform? ViewSource => viewSource;
}
