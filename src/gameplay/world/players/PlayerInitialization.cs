namespace Orrery.Gameplay;

/// <summary>Event of one tick: the player entity is new.</summary>
public struct PlayerInitialization : IStructComponent
{
    public int playerId;
    public uint teamId;
}

/// <summary>Event of one tick: the player takes part from now on.</summary>
public struct PlayerCreated : IStructComponent;

/// <summary>Event of one tick: the player has chosen an elixir, or -1 for none.</summary>
public struct PlayerGotElixir : IStructComponent
{
    public int elixir;
}
