namespace Orrery.Gameplay;

/// <summary>Activates the perk for a hit, before it does damage.</summary>
public struct PerkActivateOnDamageHit : IComponentStatic
{
    public DamageTargetType damageTargetType;

    /// <summary>Whether the attacker must be a melee or ranged unit.</summary>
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
