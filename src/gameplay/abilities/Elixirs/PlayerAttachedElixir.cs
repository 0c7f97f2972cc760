namespace Orrery.Gameplay;

/// <summary>Event of one tick.</summary>
public struct PlayerAttachedElixir : IStructComponent;
