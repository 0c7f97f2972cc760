namespace Orrery.Gameplay;

public struct BuildingPoint : IStructComponent
{
    /// <summary>The side where the door is.</summary>
    public GridGraph.Direction direction;

    /// <summary>Distance from the building's centre to where units appear.</summary>
    public float range;
}
