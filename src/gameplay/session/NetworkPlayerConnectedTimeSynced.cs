namespace Orrery.Gameplay;

/// <summary>The time is synchronized between all peers, so the players can be created.</summary>
public struct NetworkPlayerConnectedTimeSynced : IMarker;
