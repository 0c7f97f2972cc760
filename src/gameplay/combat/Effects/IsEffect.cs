namespace Orrery.Gameplay;

public struct IsEffect : IStructComponent;
