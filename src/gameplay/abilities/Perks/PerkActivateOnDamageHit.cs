namespace Orrery.Gameplay;

/// <summary>Acts on a hit before it hurts.</summary>
public struct PerkActivateOnDamageHit : IComponentStatic
{
    public DamageTargetType damageTargetType;

    /// <summary>How the attacker must fight.</summary>
    public DamageType damageType;
    public TriggerDamageType triggerDamageType;
    public float triggerDamageValue;
}

/// <summary>Which unit must be hit: the one with the perk, or one that it attacks.</summary>
public enum DamageTargetType
{
    Self,
    Enemy,
}

[Flags]
public enum DamageType
{
    None,
    Melee,
    Range,
}
