namespace Orrery.Gameplay;

/// <summary>All peers agree on the time: the players can be created.</summary>
public struct NetworkPlayerConnectedTimeSynced : IMarker;
