namespace Orrery.Gameplay;

/// <summary>The unit is part of the map.</summary>
public struct IsInitialUnit : IStructComponent;
