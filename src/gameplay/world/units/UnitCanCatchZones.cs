namespace Orrery.Gameplay;

public struct UnitCanCatchZones : IStructComponent;
