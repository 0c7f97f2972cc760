namespace Orrery.Gameplay;

/// <summary>Placed by the map.</summary>
public struct IsInitialUnit : IStructComponent;
