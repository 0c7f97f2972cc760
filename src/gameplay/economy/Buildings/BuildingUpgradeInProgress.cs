namespace Orrery.Gameplay;

/// <summary>The building is being constructed or upgraded.</summary>
public struct BuildingUpgradeInProgress : IStructComponent
{
    /// <summary>Duration of the work, in seconds.</summary>
    public float time;

    /// <summary>Remaining seconds.</summary>
    public float timer;

    /// <summary>The previous building at this place.</summary>
    public UnitType sourceType;
    public UnitType targetType;

    /// <summary>The player who ordered and paid for the work.</summary>
    public Entity owner;

    /// <summary>For the statistics: whether this is an upgrade of the same building.</summary>
    public bool isUpgrade;
}

/// <summary>Event that lasts for one tick: work has started that a player has paid for, on a new building or the next level. Not used for repairs.</summary>
public struct BuildingWorkBegun : IStructComponent;
