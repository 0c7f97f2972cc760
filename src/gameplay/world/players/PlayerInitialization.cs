namespace Orrery.Gameplay;

/// <summary>Event that lasts for one tick: the player entity is new.</summary>
public struct PlayerInitialization : IStructComponent
{
    public int playerId;
    public uint teamId;
}

/// <summary>Event that lasts for one tick: the player has joined the battle.</summary>
public struct PlayerCreated : IStructComponent;

/// <summary>Event that lasts for one tick: the player has chosen an elixir; -1 for none.</summary>
public struct PlayerGotElixir : IStructComponent
{
    public int elixir;
}
