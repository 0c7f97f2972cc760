namespace Loam.ECS.Pathfinding;

/// <summary>Blocks or clears the nodes in a box that moves with its object, as long as it is enabled.</summary>
public sealed class GraphDynamicModifier : Scenescript
{
    const float SamePoint = 9.9999994e-11f;

    public Pathfinding? pathfinding { get; set; }
    public bool modifyWalkability { get; set; }
    public bool walkable { get; set; }

    /// <summary>Relative to the object's position.</summary>
    public Bounds bounds { get; set; }

    // The bounds when the modifier was last applied.
    Bounds prevBounds;
    float3 prevPosition;
    bool prevModifyWalkability,
        prevWalkable;

    protected override void OnEnabled() => pathfinding?.RegisterDynamic(this);

    protected override void OnDisabled() => pathfinding?.UnRegisterDynamic(this);

    /// <summary>Applies the modifier if its position or settings have changed. Returns false if not.</summary>
    public bool Apply()
    {
        if (pathfinding == null || !HasChanged())
            return false;
        ApplyForced(disabled: false);
        return true;
    }

    /// <summary>Undoes the last change, then applies the modifier again unless it is <paramref name="disabled"/>.</summary>
    public void ApplyForced(bool disabled)
    {
        if (pathfinding == null)
            return;
        if (prevModifyWalkability)
            SetWalkable(new Bounds(prevBounds.center + prevPosition, prevBounds.extents), true);
        prevPosition = prop.position;
        prevBounds = bounds;
        prevModifyWalkability = modifyWalkability && !disabled;
        prevWalkable = walkable;
        if (prevModifyWalkability)
            SetWalkable(new Bounds(bounds.center + prop.position, bounds.extents), walkable);
    }

    bool HasChanged() =>
        modifyWalkability != prevModifyWalkability
        || walkable != prevWalkable
        || math.distancesq(prop.position, prevPosition) >= SamePoint
        || math.distancesq(bounds.center, prevBounds.center) >= SamePoint
        || math.distancesq(bounds.extents, prevBounds.extents) >= SamePoint;

    void SetWalkable(Bounds box, bool isWalkable)
    {
        var reached = PoolListCopyable<Node>.Spawn();
        pathfinding!.GetNodesInBounds(reached, box, Constraint.Empty);
        foreach (var node in reached)
            node.walkable = isWalkable;
        PoolListCopyable<Node>.Recycle(reached);
    }
}
