namespace Orrery.Gameplay;

public struct HealInRangePerAttackEffect : IComponentStatic
{
    /// <summary>Shown on the units that are healed.</summary>
    public Tessform? viewSourceOther;

    /// <summary>Shown on the healer.</summary>
    public Tessform? viewSourceSelf;

    /// <summary>Seconds.</summary>
    public float duration;
}
