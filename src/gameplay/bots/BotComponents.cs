using Loam.ECS;

namespace Orrery.Gameplay;

/// <summary>On a player: the bot that plays him. What it remembers lies in components; the object only knows how to play.</summary>
public struct AILogic : IStructComponent
{
    public AILogicContainer value;
}

public struct AIState : IStructComponent
{
    /// <summary>Seconds until the bot thinks again.</summary>
    public float mindTimer;
}

/// <summary>What the shots of a player's units can do, added up.</summary>
public struct PlayerPowerStats : IStructComponent
{
    /// <summary>Of those that walk.</summary>
    public float damageAttack;

    /// <summary>Of those that stand.</summary>
    public float damageDefense;
}
