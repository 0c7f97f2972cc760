namespace Orrery.Gameplay;

public struct IsPlayerNeutral : IStructComponent;
