namespace Orrery.Gameplay;

/// <summary>Event of one tick: the map has been loaded.</summary>
public struct MapInitialization : IStructComponent;
