namespace Orrery.Gameplay;

public struct ManaProduction : IStructComponent
{
    /// <summary>Seconds from one payment to the next.</summary>
    public float time;

    /// <summary>Mana per payment, for the owner.</summary>
    public int value;
}

/// <summary>The building's <see cref="ManaProduction"/> becomes faster the more the building is damaged.</summary>
public struct ManaSurge : IStructComponent
{
    /// <summary>Time between payments at zero health, as a share of the time at full health.</summary>
    public float quickest;
}

public struct ManaProductionOnce : IStructComponent
{
    /// <summary>Mana that the first owner gets once.</summary>
    public int value;
}

/// <summary>The building gets this skin after its <see cref="ManaProductionOnce"/> payment.</summary>
public struct SkinWhenPaid : IStructComponent
{
    public int skinId;
}

public struct ManaProductionTimer : IStructComponent
{
    /// <summary>Seconds until the next payment. It starts at 0, so the first payment is immediate unless the building's file sets another value.</summary>
    public float value;
}

/// <summary>Event on its own entity that lasts for one tick: a building has just produced mana.</summary>
public struct ManaProductionCycleStarted : IStructComponent
{
    public Entity manaProductionEntity;
}
