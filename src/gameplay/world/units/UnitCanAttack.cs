namespace Orrery.Gameplay;

/// <summary>Removed while the unit is stunned.</summary>
public struct UnitCanAttack : IStructComponent;
