namespace Orrery.Gameplay;

public struct UnitMovementLayerRuntime : IStructComponent
{
    public Layer value;
}
