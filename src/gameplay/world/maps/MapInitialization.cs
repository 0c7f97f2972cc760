namespace Orrery.Gameplay;

/// <summary>Event that lasts for one tick: the map has been loaded.</summary>
public struct MapInitialization : IStructComponent;
