namespace Orrery.Gameplay;

/// <summary>Event that lasts for one tick: the player's choice of an elixir is final.</summary>
public struct PlayerAttachedElixir : IStructComponent;
