namespace Orrery.Gameplay;

public struct HealInRangePerAttackEffect : IComponentStatic
{
    /// <summary>On those who are healed.</summary>
    public Tessform? viewSourceOther;

    /// <summary>On the healer.</summary>
    public Tessform? viewSourceSelf;

    /// <summary>Seconds.</summary>
    public float duration;
}
