namespace Orrery.Gameplay;

/// <summary>Takes part in the simulation now.</summary>
public struct IsActive : IStructComponent;

/// <summary>Taken away while a skill moves the unit.</summary>
public struct IsActiveForPlayerCommands : IStructComponent;
