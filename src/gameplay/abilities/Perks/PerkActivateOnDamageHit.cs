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

/// <summary>Who is hit: whoever has the perk, or whom it hits.</summary>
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
