using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>What each activation does: one event for each entry.</summary>
public struct ElixirActivateConfigs : IComponentStatic
{
    public Item[] configs;

    public struct Item
    {
        public DataConfig? config;
    }
}

/// <summary>What an activation changes on whatever has caused it.</summary>
public struct ElixirSourceConfigsOverride : IComponentStatic
{
    public Item[] configs;

    public struct Item
    {
        public DataConfig? config;
    }
}

// When an elixir acts.

/// <summary>Work on a building begins.</summary>
public struct ElixirActivateOnBuildingSpawn : IComponentStatic;

public struct ElixirActivateOnUnitSpawn : IComponentStatic;

/// <summary>Once, when the player has chosen.</summary>
public struct ElixirActivateOnPlayerSpawn : IComponentStatic;

/// <summary>A building has paid, while this hour comes. Day and Sunrise, Night and Sunrise go together; all day are Sunrise and Sunset.</summary>
public struct ElixirActivateOnManaProduction : IComponentStatic
{
    public DayNightMode dayNightMode;
}

/// <summary>A factory begins to rest.</summary>
/// <inheritdoc cref="ElixirActivateOnManaProduction"/>
public struct ElixirActivateOnUnitProduction : IComponentStatic
{
    public DayNightMode dayNightMode;
}

/// <summary>Which shots and hits count. A kind that is left out never does.</summary>
public struct ElixirShotFilter
{
    public UnitPlayableType sourceUnitPlayableType;
    public Layer targetUnitLayer;
    public UnitPlayableType targetUnitPlayableType;

    /// <summary>How the target fights.</summary>
    public DamageType targetUnitDamageType;
    public DamageFilterType damageFilterType;

    /// <summary>Compared with what the shot may do.</summary>
    public float damageFilterValue;
}

public enum DamageFilterType : byte
{
    None,
    GreaterThan,
    LowerThan,
}

public struct ElixirActivateOnBulletSpawn : IComponentStatic
{
    public ElixirShotFilter shot;
}

public struct ElixirActivateOnDamageHit : IComponentStatic
{
    public ElixirShotFilter shot;
}

/// <summary>On a player: the entity on which all elixirs hang.</summary>
public struct PlayerElixirsRoot : IStructComponent
{
    public Entity entity;
}

/// <summary>What the player has chosen; below 1 for none.</summary>
public struct PlayerElixir : IStructComponent
{
    public int elixirId;
}

/// <summary>Event of one tick.</summary>
public struct PlayerAttachedElixir : IStructComponent;

/// <summary>Event of one tick: the map's own unit, for the elixir that its player has just got.</summary>
public struct IsPrespawnedUnit : IStructComponent;

/// <summary>On an entity of one tick: an elixir acts. What it does stands beside it.</summary>
public struct ElixirActivateEvent : IStructComponent
{
    /// <summary>What has caused it: a building, a unit, a bullet, a hit, or the player.</summary>
    public Entity triggerEntity;
    public Entity sourceUnit;
    public Entity targetUnit;

    /// <summary>The player.</summary>
    public Entity elixirOwner;
    public Entity elixirEntity;
}
