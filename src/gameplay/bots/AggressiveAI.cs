namespace Orrery.Gameplay;

public struct AggressiveAI : IStructComponent;
