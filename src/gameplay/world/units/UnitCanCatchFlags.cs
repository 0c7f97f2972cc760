namespace Orrery.Gameplay;

public struct UnitCanCatchFlags : IStructComponent;
