using Loam.ECS;

namespace Orrery.Gameplay;

public struct Owner : IStructComponent
{
    public Entity player;
}

public struct Team : IStructComponent
{
    /// <summary>Players of one team share sight and hurt each other never.</summary>
    public uint id;
}

/// <summary>Event of one tick: the entity has a new owner.</summary>
public struct OwnerChangedEvent : IStructComponent
{
    public Entity oldOwner;
    public Entity newOwner;
}

/// <summary>The owner that the map names; becomes Owner when the game starts.</summary>
public struct InitOwner : IStructComponent
{
    public Player player;
}

/// <summary>On the shared entity: whose battle this screen shows.</summary>
public struct ActivePlayer : IStructComponent
{
    public Entity player;
}

/// <summary>Takes part in the simulation now.</summary>
public struct IsActive : IStructComponent;

/// <summary>Taken away while a skill moves the unit.</summary>
public struct IsActiveForPlayerCommands : IStructComponent;

/// <summary>A person plays this player.</summary>
public struct IsPlayerControlled : IStructComponent;
