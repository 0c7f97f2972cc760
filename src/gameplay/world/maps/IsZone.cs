namespace Orrery.Gameplay;

public struct IsZone : IStructComponent;
