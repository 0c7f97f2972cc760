namespace Orrery.Gameplay;

/// <summary>Event of one tick: one of the map's own units or buildings, for the elixir that its player has just got.</summary>
public struct IsPrespawnedUnit : IStructComponent;
