namespace Orrery.Gameplay;

public struct IsOrder : IStructComponent;
