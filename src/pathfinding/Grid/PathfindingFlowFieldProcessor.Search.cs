namespace Loam.ECS.Pathfinding;

public readonly partial struct PathfindingFlowFieldProcessor
{
    const int FirstLevelDirection = (int)GridGraph.Direction.Forward,
        LastLevelDirection = (int)GridGraph.Direction.LeftForward;

    // On the grid's plain values. Returns how many nodes were visited.
    static int FlowFieldKiln<TMod>(GridGraph graph, Span<byte> flowField, int end, Constraint constraint, TMod pathModifier)
        where TMod : struct, IPathModifier
    {
        var nodes = graph.nodesData;
        var custom = pathModifier is PathCustomWalkableField given ? given : default;
        custom.walkableField = custom.walkableField is { Length: > 0 } blocked ? [.. blocked] : new int[nodes.Length];
        custom.erosionField = custom.erosionField is { Length: > 0 } eroded ? [.. eroded] : new int[nodes.Length];
        if (constraint.checkTags)
            for (int i = 0; i < nodes.Length; i++)
                if ((nodes[i].tag & constraint.tagsMask) != 0)
                    custom.walkableField[i] = 1;
        graph.BuildErosion(custom.walkableField, custom.erosionField);

        var costs = PoolArray<int>.Spawn(nodes.Length);
        int visited = SpreadCosts(nodes, costs.AsSpan(), end, constraint, custom);
        for (int i = 0; i < nodes.Length; i++)
        {
            int best = costs[i];
            for (int slot = FirstLevelDirection; slot <= LastLevelDirection; slot++)
                if (nodes[i].connections[slot].index is >= 0 and var neighbour && costs[neighbour] < best)
                    (best, flowField[i]) = (costs[neighbour], (byte)slot);
        }
        costs.Dispose();
        return visited;
    }

    static int SpreadCosts(GridNodeData[] nodes, Span<int> costs, int end, Constraint constraint, in PathCustomWalkableField custom)
    {
        var kilnConstraint = constraint.GetKilnConstraint();
        costs.Fill(int.MaxValue);
        costs[end] = 0;
        var open = PoolQueue<int>.Spawn(nodes.Length);
        open.Enqueue(end);
        int visited = 0;
        while (open.TryDequeue(out int at))
        {
            visited++;
            foreach (ref readonly var connection in (ReadOnlySpan<Node.Connection>)nodes[at].connections)
            {
                int neighbour = connection.index;
                if (neighbour < 0 || !nodes[neighbour].IsSuitable(kilnConstraint) || !custom.IsTraversable(neighbour, constraint))
                    continue;
                int extra = custom.IsWalkable(neighbour, constraint) ? 0 : custom.GetCustomCost(neighbour, constraint);
                // With negative costs, the search would go back and forth forever.
                int cost = costs[at] + Math.Max(0, nodes[neighbour].penalty + extra);
                if (cost >= costs[neighbour])
                    continue;
                costs[neighbour] = cost;
                open.Enqueue(neighbour);
            }
        }
        PoolQueue<int>.Recycle(open);
        return visited;
    }

    // Works on the nodes themselves, so it supports any graph and custom connections.
    static int FlowField(Graph graph, Span<byte> flowField, Node end, Constraint constraint, int threadIndex)
    {
        var visited = PoolListCopyable<Node>.Spawn(10);
        foreach (var node in graph.nodes!)
            node.Reset(threadIndex);
        CreateIntegrationField(graph, visited, end, constraint, threadIndex);
        CreateFlowField(graph, flowField, threadIndex);
        int count = visited.Count;
        foreach (var node in visited)
            node.Reset(threadIndex);
        PoolListCopyable<Node>.Recycle(visited);
        return count;
    }

    /// <summary>Computes the cost from each reachable node to the end.</summary>
    static void CreateIntegrationField(Graph graph, ListCopyable<Node> visited, Node end, Constraint constraint, int threadIndex)
    {
        var open = PoolQueue<Node>.Spawn(500);
        end.bestCost[threadIndex] = 0f;
        visited.Add(end);
        open.Enqueue(end);
        while (open.TryDequeue(out var node))
        {
            var connections = node.GetAllConnections();
            foreach (ref var connection in connections)
            {
                if (connection.index < 0)
                    continue;
                var neighbour = graph.nodes![connection.index];
                float cost = node.bestCost[threadIndex] + Math.Max(0f, neighbour.penalty);
                if (cost >= neighbour.bestCost[threadIndex] || !neighbour.IsSuitable(constraint))
                    continue;
                neighbour.bestCost[threadIndex] = cost;
                visited.Add(neighbour);
                open.Enqueue(neighbour);
            }
            connections.Dispose();
        }
        PoolQueue<Node>.Recycle(open);
    }

    /// <summary>Points every node at its cheapest neighbour.</summary>
    static void CreateFlowField(Graph graph, Span<byte> flowField, int threadIndex)
    {
        for (int i = 0; i < flowField.Length; i++)
        {
            var node = graph.nodes![i];
            float best = node.bestCost[threadIndex];
            var connections = node.GetConnections() ?? [];
            for (int slot = 0; slot < connections.Length; slot++)
                if (IsCheaper(graph, connections[slot], threadIndex, ref best))
                    flowField[i] = (byte)slot;
            if (best < node.bestCost[threadIndex] || node.customConnections == null)
                continue;
            foreach (ref var connection in node.customConnections.AsSpan())
                if (IsCheaper(graph, connection, threadIndex, ref best))
                    flowField[i] = (byte)GridGraphUtilities.GetDirection(graph.nodes[connection.index].worldPosition - node.worldPosition);
        }
    }

    static bool IsCheaper(Graph graph, Node.Connection connection, int threadIndex, ref float best)
    {
        if (connection.index < 0 || graph.nodes![connection.index].bestCost[threadIndex] >= best)
            return false;
        best = graph.nodes[connection.index].bestCost[threadIndex];
        return true;
    }
}
