using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>Acts on a new shot of the unit, by the damage that it may do.</summary>
public struct PerkActivateOnBulletSpawn : IComponentStatic
{
    public TriggerDamageType triggerDamageType;
    public float triggerDamageValue;
}

/// <summary>Acts on a hit before it hurts.</summary>
public struct PerkActivateOnDamageHit : IComponentStatic
{
    public DamageTargetType damageTargetType;

    /// <summary>How the attacker must fight.</summary>
    public DamageType damageType;
    public TriggerDamageType triggerDamageType;
    public float triggerDamageValue;
}

/// <summary>Acts while the unit is being hurt.</summary>
public struct PerkActivateOnDamage : IComponentStatic;

/// <summary>Acts each time that the unit's clock runs out.</summary>
public struct PerkActivateOnPeriod : IComponentStatic;

public struct PerkActivateOnUnitSpawn : IComponentStatic;

/// <summary>On a bullet: perks and elixirs leave it alone when it appears.</summary>
public struct StopBulletOverridePropagation : IStructComponent;

public enum TriggerDamageType
{
    GreaterThan,
    LowerThan,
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

/// <summary>Event of one tick: the unit has just got its perks.</summary>
public struct PerkInitialization : IStructComponent;

/// <summary>On an entity of one tick: a perk acts. What it does stands beside it.</summary>
public struct PerkActivateEvent : IStructComponent
{
    /// <summary>What has caused it: a bullet, a hit, or a unit.</summary>
    public Entity triggerEntity;
    public Entity sourceUnit;
    public Entity targetUnit;
}

public struct PerkLink : IStructComponent
{
    public ConfigId<DataConfig> perk;
}

public struct PerkOwner : IStructComponent
{
    /// <summary>The unit whose perk it is.</summary>
    public Entity owner;
}

/// <summary>A unit's clock.</summary>
public struct PerkPeriodItem : IStructComponent
{
    public float timeLeft;
    public float period;
    public float initialPeriod;
}
