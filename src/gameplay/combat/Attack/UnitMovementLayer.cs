namespace Orrery.Gameplay;

public struct UnitMovementLayer : IStructComponent
{
    /// <summary>The layer in which the unit moves.</summary>
    public Layer value;
}
