namespace Orrery.Gameplay;

public struct UnitMovementLayer : IStructComponent
{
    /// <summary>Where the unit moves.</summary>
    public Layer value;
}
