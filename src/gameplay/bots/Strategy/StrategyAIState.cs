namespace Orrery.Gameplay;

public enum NeedMore
{
    Nothing,
    Resources,
    DefenseUnits,
    AttackUnits,
    AntiAirUnits,
    AntiGroundUnits,
    AirUnits,
    GroundUnits,
    Towers,
}

public struct StrategyAIState : IStructComponent
{
    /// <summary>Of the first enemy that was found.</summary>
    public float3 lastVisibleEnemyPosition;
    public bool hasLastVisibleEnemyPosition;

    /// <summary>Seconds until the next look at all buildings.</summary>
    public float flagsCatchTimer;

    /// <summary>What the last thought has decided.</summary>
    public NeedMore needMorePrimary;

    /// <summary>Where that is needed.</summary>
    public float3 primaryParameter;

    /// <summary>Seconds that the last hit still counts as a battle.</summary>
    public float battleCooldown;

    /// <summary>Seconds without battle.</summary>
    public float calmnessDuration;

    /// <summary>Seconds without an enemy near the main base.</summary>
    public float undisturbedTime;

    /// <summary>The army is strong enough to end the battle.</summary>
    public bool isPressing;

    /// <summary>It no longer is, and was a thought ago.</summary>
    public bool hasBrokenOff;

    /// <summary>The army is so strong that it need not fight for its way.</summary>
    public bool isOverwhelming;

    /// <summary>A main base would fall to the few who reach it.</summary>
    public bool isStriking;

    /// <summary>The army is not so weak that all mana must go into it.</summary>
    public bool isHoldingOut;

    /// <summary>Seconds since the army last was strong enough to end the battle.</summary>
    public float patience;

    /// <summary>Seconds without fighters, mines and cards that the bot could pay.</summary>
    public float despair;

    /// <summary>Seconds for which a person's army has stood at the main base with next to nobody against it.</summary>
    public float overrunTime;
}
