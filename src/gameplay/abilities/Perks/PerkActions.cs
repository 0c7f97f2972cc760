using Loam.ECS;

namespace Orrery.Gameplay;

// What perks do. Changes of a unit or a bullet stay, and add up with each activation.

/// <summary>By chance, a hit does more or less.</summary>
public struct PerkActionModifyDamage : IStructComponent
{
    public TargetFilterType filterType;
    public ModifyDamageRateType rateType;
    public float rate;

    /// <summary>From 0 to 1.</summary>
    public float probability;

    /// <summary>Share of health that the attacker must have lost for each step of the rate.</summary>
    public float stepPercent;
}

[Flags]
public enum TargetFilterType : byte
{
    None,
    OnlyForBuildings,
    OnlyUnarmored,
    OnlyUnits = 4,
}

[Flags]
public enum ModifyDamageRateType : byte
{
    None,
    ByDamage,
    ByTargetMaxHealth,
    ByTargetMissingHealthPercentage = 4,
}

/// <summary>The unit heals itself by what it hits.</summary>
public struct PerkActionAddHealth : IStructComponent
{
    /// <summary>Share of the damage.</summary>
    public float rateByHealth;
}

public struct PerkActionAmplifyArmorDamage : IStructComponent
{
    /// <summary>Share of damage that armour suffers on top.</summary>
    public float additionCoefficient;
}

public struct PerkActionAddPiercingCoefficient : IStructComponent
{
    /// <summary>Share of damage that goes past armour on top.</summary>
    public float piercingMultiplierCoefficient;
}

public struct PerkActionApplyPoisonDamage : IStructComponent
{
    public TargetFilterType filterType;

    /// <summary>Share of full health.</summary>
    public float ratePerSecond;

    /// <summary>Seconds.</summary>
    public float duration;

    /// <summary>Seconds from one damage to the next.</summary>
    public float tickRate;

    /// <summary>With so many poisons in it a unit takes no further one; 0 for ten.</summary>
    public int maxStackLength;
}

/// <summary>The unit's death gives mana.</summary>
public struct PerkActionManaRefund : IStructComponent
{
    /// <summary>Share of the card's cost for its owner.</summary>
    public float multiplierToLoser;

    /// <summary>Share of the card's cost for who hit it last.</summary>
    public float multiplierToHitter;
}

public struct PerkActionCreateShield : IStructComponent
{
    /// <summary>Armour as a share of full health, in place of the unit's own.</summary>
    public float rateByHealth;
}

public struct PerkActionAddShield : IStructComponent
{
    /// <summary>Share of full armour that comes back.</summary>
    public float rateByShield;
}

public struct PerkActionModifyHealth : IStructComponent
{
    /// <summary>Share of health on top.</summary>
    public float rateByHealth;
}

public struct PerkActionModifyArmor : IStructComponent
{
    /// <summary>Share of armour on top.</summary>
    public float rateByArmor;
}

public struct PerkActionModifyFireRange : IStructComponent
{
    public float multiplier;
}

public struct PerkActionModifyUnitSpeed : IStructComponent
{
    public float multiplier;
}

public struct PerkActionModifyUnitFireCooldown : IStructComponent
{
    public float multiplier;
}

public struct PerkActionModifyBulletSpeed : IStructComponent
{
    public float multiplier;
}

public struct PerkActionModifyBulletSplashRange : IStructComponent
{
    public float multiplier;
}

/// <summary>Heals more, and around itself with each shot.</summary>
public struct PerkActionModifyHealInRange : IStructComponent
{
    public float valueMultiplier;

    /// <summary>The healer may heal itself.</summary>
    public bool self;

    /// <summary>World units, for who has not healed around itself before.</summary>
    public float range;

    /// <summary>For who has.</summary>
    public float rangeMultiplier;
    public UnitGroupType[] includeGroups;
    public UnitGroupType[] ignoreGroups;
}

/// <summary>Sets the unit's clock.</summary>
public struct PerkActionAddPeriodItem : IStructComponent
{
    /// <summary>Seconds.</summary>
    public float period;

    /// <summary>Seconds until the first time.</summary>
    public float initialPeriod;
}

/// <summary>Starts the clock of the target anew.</summary>
public struct PerkActionResetPeriodItem : IStructComponent;

/// <summary>The poisons that perks have left in the unit.</summary>
public struct PoisonEffect : IStructComponent
{
    public StackArray10<Item> items;

    public struct Item
    {
        /// <summary>Share of full health.</summary>
        public float ratePerSecond;
        public float remainingTime;

        /// <summary>Seconds since the last damage.</summary>
        public float stepTime;
        public float tickRate;
    }
}
