namespace Orrery.Gameplay;

public struct IsFlag : IStructComponent;
