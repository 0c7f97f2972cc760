namespace Loam.ECS.Pathfinding;

/// <summary>A change of all nodes in a box or sphere.</summary>
public struct GraphUpdateObject
{
    /// <summary>See <see cref="Constraint.graphMask"/>.</summary>
    public long graphMask;
    public float3 center;
    public bool checkSize;
    public float3 size;
    public bool checkRadius;
    public float radius;
    public bool changePenalty;
    public int penaltyDelta;
    public bool changeWalkability;
    public bool walkable;

    public readonly Bounds GetBounds() =>
        new(
            center,
            checkRadius ? new float3(radius)
                : checkSize ? size * 0.5f
                : float3.zero
        );

    public readonly void Apply(Node node)
    {
        if (changePenalty)
            node.penalty += penaltyDelta;
        if (changeWalkability)
            node.walkable = walkable;
    }
}
