namespace Loam.ECS.Pathfinding;

public abstract partial class Graph
{
    /// <summary>Removes the results of an earlier build.</summary>
    public void DoCleanUp() => OnCleanUp();

    public void DoBuild()
    {
        bool isLogged = (pathfindingLogLevel & LogLevel.GraphBuild) != 0;
        Span<double> milliseconds = stackalloc double[6];
        var timer = new LogTimer();

        minPenalty = minHeight = float.MaxValue;
        maxPenalty = maxHeight = float.MinValue;
        buildingState = BuildingState.Building;
        Validate();
        BuildNodes();
        milliseconds[0] = Lap(ref timer);
        RunModifiersBeforeConnections();
        MeasureNodes();
        milliseconds[1] = Lap(ref timer);
        BuildConnections();
        milliseconds[2] = Lap(ref timer);
        RunModifiersAfterConnections();
        milliseconds[3] = Lap(ref timer);
        BuildAreas();
        milliseconds[4] = Lap(ref timer);
        buildingState = BuildingState.Built;

        foreach (double phase in milliseconds[..5])
            milliseconds[5] += phase;
        if (isLogged)
            Logger.Log(
                string.Join(
                    '\n',
                    $"Graph built {nodes?.Count ?? 0} nodes in {milliseconds[5]}ms:",
                    $"Build Nodes: {milliseconds[0]}ms",
                    $"Before Connections: {milliseconds[1]}ms",
                    $"Build Connections: {milliseconds[2]}ms",
                    $"After Connections: {milliseconds[3]}ms",
                    $"Build Areas: {milliseconds[4]}ms"
                )
            );
    }

    static double Lap(ref LogTimer timer)
    {
        double milliseconds = timer.milliseconds;
        timer = new LogTimer();
        return milliseconds;
    }

    protected virtual void OnCleanUp() { }

    protected virtual void Validate() { }

    protected abstract void BuildNodes();
    protected abstract void BuildConnections();

    protected virtual void RunModifiersBeforeConnections()
    {
        foreach (var item in modifiers)
            if (item.enabled)
                item.modifier?.ApplyBeforeConnections(this);
    }

    protected virtual void RunModifiersAfterConnections()
    {
        foreach (var item in modifiers)
            if (item.enabled)
                item.modifier?.ApplyAfterConnections(this);
    }

    /// <summary>Numbers the areas anew: walkable nodes that can be reached from each other get the same number, from 1.</summary>
    public virtual void BuildAreas()
    {
        if (nodes == null)
            return;
        foreach (var node in nodes)
            node.area = 0;
        int area = 0;
        var open = PoolQueue<Node>.Spawn(nodes.Count);
        foreach (var node in nodes)
            if (node.walkable && node.area == 0)
                Flood(node, ++area, open);
        PoolQueue<Node>.Recycle(open);
    }

    void Flood(Node start, int area, Queue<Node> open)
    {
        start.area = area;
        open.Enqueue(start);
        while (open.TryDequeue(out var node))
            foreach (var connection in node.GetConnections() ?? [])
            {
                if (connection.index < 0)
                    continue;
                var neighbour = nodes![connection.index];
                if (!neighbour.walkable || neighbour.area != 0)
                    continue;
                neighbour.area = area;
                open.Enqueue(neighbour);
            }
    }

    void MeasureNodes()
    {
        if (nodes == null)
            return;
        foreach (var node in nodes)
        {
            minPenalty = Math.Min(minPenalty, node.penalty);
            maxPenalty = Math.Max(maxPenalty, node.penalty);
            minHeight = Math.Min(minHeight, node.height);
            maxHeight = Math.Max(maxHeight, node.height);
        }
    }
}
