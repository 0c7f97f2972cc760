namespace Orrery.Gameplay;

public struct UnitIsHealer : IStructComponent;
