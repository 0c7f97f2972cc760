namespace Orrery.Gameplay;

/// <summary>The player has pressed something on a screen. Lasts for one tick, and is only set in matches against a bot.</summary>
public struct InterfacePressed : IStructComponent;

/// <summary>The player has released something on a screen.</summary>
public struct InterfaceReleased : IStructComponent;
