namespace Orrery.Gameplay;

public struct ArmyAIState : IStructComponent
{
    /// <summary>Where fighters wait for each other, and new ones go.</summary>
    public float3 gatheringPlace;

    /// <summary>The army goes for enemies that it has seen.</summary>
    public bool isEngaged;

    /// <summary>It has nothing to wait for, and fights against worse odds. That lasts as long as the fight.</summary>
    public bool isDaring;

    /// <summary>The second of the battle until which somebody's call for help counts.</summary>
    public float alarmedUntil;
}

/// <summary>On a unit of a bot: it takes ground while the army does without it.</summary>
public struct ScoutTask : IStructComponent
{
    public Entity zone;

    /// <summary>Where in the zone the unit goes.</summary>
    public float3 place;
}
