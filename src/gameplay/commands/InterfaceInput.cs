namespace Orrery.Gameplay;

/// <summary>The player has pressed something on a screen. For one tick, and only in battles of one's own.</summary>
public struct InterfacePressed : IStructComponent;

/// <summary>The player has let go of something on a screen.</summary>
public struct InterfaceReleased : IStructComponent;
