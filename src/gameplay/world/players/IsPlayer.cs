namespace Orrery.Gameplay;

public struct IsPlayer : IStructComponent;
