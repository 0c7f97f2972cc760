namespace Orrery.Gameplay;

public struct BuildingPoint : IStructComponent
{
    /// <summary>Side of the door.</summary>
    public GridGraph.Direction direction;

    /// <summary>From the middle to where units appear.</summary>
    public float range;
}
