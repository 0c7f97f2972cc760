namespace Loam.ECS.Pathfinding;

/// <summary>Reduces a path over nodes to its corners, without those that a straight line can replace.</summary>
public readonly struct PathCornersModifier : IPathModifier
{
    public Path Run(Path path, Constraint constraint)
    {
        if (path.nodes is not { Count: > 0 } nodes)
            return path;
        var corners = PoolListCopyable<Node>.Spawn(10);
        int previousSlot = -1;
        for (int i = 0; i + 1 < nodes.Count; i++)
        {
            int slot = SlotTo(nodes[i], nodes[i + 1]);
            if (slot != previousSlot)
                corners.Add(nodes[i]);
            previousSlot = slot;
        }
        var last = nodes[nodes.Count - 1];
        corners.Add(path.graph!.GetNearest(last.worldPosition, constraint).node ?? last);
        UpdateCorners(path, constraint, corners);
        path.nodesModified = corners;
        return path;
    }

    // On a grid, a connection's index is its direction.
    static int SlotTo(Node node, Node next) => Math.Max(0, Array.FindIndex(node.GetConnections() ?? [], connection => connection.index == next.index));

    /// <summary>Removes corners if the straight line between their neighbours is free and has the same penalty everywhere.</summary>
    public static void UpdateCorners(in Path path, Constraint constraint, ListCopyable<Node> corners)
    {
        for (int pass = 0; pass < corners.Count && corners.Count > 2; pass++)
        for (int i = 0; i + 2 < corners.Count; i++)
            if (HasClearLine(path.graph!, corners[i], corners[i + 2], constraint))
                corners.RemoveAt(i + 1);
    }

    static bool HasClearLine(Graph graph, Node from, Node to, Constraint constraint)
    {
        var anyNode = Constraint.Empty with { graphMask = constraint.graphMask };
        float step = graph.GetNodeMinDistance();
        var position = from.worldPosition;
        do
        {
            var offset = to.worldPosition - position;
            position = offset.lengthSquared <= step * step ? to.worldPosition : position + offset / offset.length * step;
            var node = graph.GetNearest(position, anyNode).node;
            if (node == null || node.penalty != from.penalty || !node.IsSuitable(constraint))
                return false;
        } while (math.distancesq(to.worldPosition, position) > 0.01f);
        return true;
    }
}
