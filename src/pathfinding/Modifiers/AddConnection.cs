namespace Loam.ECS.Pathfinding;

/// <summary>Connects the nodes nearest to two objects, whatever their distance.</summary>
public sealed class AddConnection : GraphModifierBase
{
    public Sceneprop? currentNode { get; set; }
    public Sceneprop? connectTo { get; set; }
    public bool doubleSided { get; set; }

    public override void ApplyBeforeConnections(Graph graph) { }

    public override void ApplyAfterConnections(Graph graph)
    {
        if (currentNode == null || connectTo == null)
            return;
        Connect(graph, currentNode.position, connectTo.position);
        if (doubleSided)
            Connect(graph, connectTo.position, currentNode.position);
    }

    static void Connect(Graph graph, float3 nearestPos, float3 connectToPos)
    {
        if (graph.GetNearest(nearestPos, Constraint.Empty).node is { } from && graph.GetNearest(connectToPos, Constraint.Empty).node is { } to)
            from.AddConnection(to, 1f);
    }
}
