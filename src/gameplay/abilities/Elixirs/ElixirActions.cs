using Loam.ECS;

namespace Orrery.Gameplay;

// What elixirs do. Nothing of it is ever taken back, and factors multiply.

public struct ElixirActionModifyBuildingBuildTime : IStructComponent
{
    public ElixirBuildingBuildType buildType;
    public float buildTimeMultiplier;
}

[Flags]
public enum ElixirBuildingBuildType : byte
{
    None,
    Build,
    Upgrade,
}

public struct ElixirActionModifyBuildingCost : IStructComponent
{
    /// <summary>Below 0 to make it cheaper.</summary>
    public int costAddition;
}

public struct ElixirActionModifyFireRange : IStructComponent
{
    public float fireRangeMultiplier;
}

public struct ElixirActionModifyHealEfficiencyBuildings : IStructComponent
{
    public float healEfficiencyMultiplier;
}

public struct ElixirActionModifyHealEfficiencyUnits : IStructComponent
{
    public float healEfficiencyMultiplier;
}

/// <summary>On the time until the building pays again.</summary>
public struct ElixirActionModifyManaProductionTime : IStructComponent
{
    public float manaProductionTimeMultiplier;
}

public struct ElixirActionModifyPeriodicalHealthImpact : IStructComponent
{
    /// <summary>Share of full health each time; below 0 heals.</summary>
    public float impactRate;

    /// <summary>Seconds from one time to the next.</summary>
    public float impactDuration;

    /// <summary>Seconds without a hit before it begins.</summary>
    public float timeWithoutDamageForActivation;
}

public struct ElixirActionModifyTriggerEntityDamage : IStructComponent
{
    public float damageMultiplier;
}

/// <summary>Only where the hit lands in such a zone.</summary>
public struct ElixirActionModifyTriggerEntityDamageInZone : IStructComponent
{
    public ElixirZoneOwnerType ownerType;
    public float damageMultiplier;
}

/// <summary>Ally means the player's own.</summary>
[Flags]
public enum ElixirZoneOwnerType : byte
{
    None,
    Ally,
    Enemy,
    Neutral = 4,
}

public struct ElixirActionModifyUnitProductionTime : IStructComponent
{
    public float unitProductionTimeMultiplier;
}

public struct ElixirActionModifyZoneCatchTime : IStructComponent
{
    public float catchTimeMultiplier;
}
