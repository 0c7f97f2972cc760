namespace Loam.ECS.Pathfinding;

/// <summary>Changes the nodes in a box when the graph is built.</summary>
public sealed class GraphStaticModifier : GraphModifierBase
{
    /// <summary>Relative to the object's position.</summary>
    public Bounds bounds { get; set; }

    /// <summary>Only nodes above one of these layers are changed.</summary>
    public int layerMask { get; set; }
    public int tag { get; set; }
    public int penaltyDelta { get; set; }
    public bool modifyWalkability { get; set; }
    public bool walkable { get; set; }
    public IGroundProbe groundProbe { get; set; } = new FlatGround();

    public override void ApplyBeforeConnections(Graph graph) =>
        Change(
            graph,
            node =>
            {
                node.penalty += penaltyDelta;
                node.tag = tag;
            }
        );

    public override void ApplyAfterConnections(Graph graph)
    {
        if (modifyWalkability)
            Change(graph, node => node.walkable = walkable);
    }

    void Change(Graph graph, Action<Node> change)
    {
        var reached = PoolListCopyable<Node>.Spawn();
        graph.GetNodesInBounds(reached, new Bounds(bounds.center + prop.position, bounds.extents), Constraint.Empty);
        foreach (var node in reached)
            if (groundProbe.CastDown(node.worldPosition + float3.up * 10f, float3.zero, 1000f, layerMask, out _, out _))
                change(node);
        PoolListCopyable<Node>.Recycle(reached);
    }
}
