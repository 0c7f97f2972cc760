namespace Orrery.Gameplay;

/// <summary>The entity takes part in the simulation.</summary>
public struct IsActive : IStructComponent;

/// <summary>The unit follows commands. Removed while a skill moves it.</summary>
public struct IsActiveForPlayerCommands : IStructComponent;
