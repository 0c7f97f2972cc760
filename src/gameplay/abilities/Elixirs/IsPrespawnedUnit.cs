namespace Orrery.Gameplay;

/// <summary>Event of one tick: the map's own unit, for the elixir that its player has just got.</summary>
public struct IsPrespawnedUnit : IStructComponent;
