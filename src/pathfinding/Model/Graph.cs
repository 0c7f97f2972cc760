namespace Loam.ECS.Pathfinding;

/// <summary>Ground on which paths are searched. Attached to a scene object and configured by the battle's view.</summary>
public abstract partial class Graph : Scenescript
{
    public LogLevel pathfindingLogLevel { get; set; }

    /// <summary>The index that <see cref="Constraint.graphMask"/> refers to.</summary>
    public int index { get; set; }
    public string graphName { get; set; } = "";

    /// <summary>Middle of the box that the graph covers.</summary>
    public float3 graphCenter { get; set; }

    public BuildingState buildingState { get; protected set; }

    public ListCopyable<Node>? nodes { get; protected set; }

    /// <summary>Run in this order while the graph is built.</summary>
    public List<Pathfinding.ModificatorItem> modifiers { get; } = [];

    // The range found by the last build. Without any value, the minimum is above the maximum.
    public float minPenalty { get; set; }
    public float maxPenalty { get; set; }
    public float minHeight { get; set; }
    public float maxHeight { get; set; }

    public NodeInfo GetNearest(float3 worldPosition) => GetNearest(worldPosition, Constraint.Default);

    public abstract NodeInfo GetNearest(float3 worldPosition, Constraint constraint);

    /// <summary>The nearest position that fits; false and zero if there is none.</summary>
    public abstract bool ClampPosition(float3 worldPosition, Constraint constraint, out float3 position);

    /// <summary>Appends the matching nodes inside the box.</summary>
    public abstract void GetNodesInBounds(ListCopyable<Node> output, Bounds bounds, Constraint constraint);

    /// <summary>Step length that doesn't skip any node.</summary>
    public virtual float GetNodeMinDistance() => 1f;

    public T AddNode<T>()
        where T : Node, new()
    {
        nodes ??= PoolListCopyable<Node>.Spawn();
        var node = PoolClass<T>.Spawn();
        node.graph = this;
        node.index = nodes.Count;
        nodes.Add(node);
        return node;
    }

    /// <summary>Removes the node and all connections to it. The following nodes move up by one index, and connections to them are updated.</summary>
    public virtual void RemoveNode(ref Node? node)
    {
        if (node == null || nodes == null)
            return;
        int removed = node.index;
        nodes.RemoveAt(removed);
        for (int i = 0; i < nodes.Count; i++)
        {
            nodes[i].index = i;
            FollowRemoval(nodes[i].GetConnections(), removed);
            if (nodes[i].customConnections is { } custom)
                FollowRemoval(custom.AsSpan(), removed);
        }
    }

    static void FollowRemoval(Span<Node.Connection> connections, int removed)
    {
        foreach (ref var connection in connections)
            if (connection.index == removed)
                connection = Node.Connection.NoConnection;
            else if (connection.index > removed)
                connection.index--;
    }

    public T? GetNodeByIndex<T>(int index)
        where T : Node => nodes?[index] as T;

    /// <summary>Changes all nodes inside the request's box or sphere.</summary>
    public virtual void UpdateGraph(GraphUpdateObject graphUpdateObject)
    {
        var reached = PoolListCopyable<Node>.Spawn(10);
        GetNodesInBounds(reached, graphUpdateObject.GetBounds(), Constraint.Empty);
        float reach = graphUpdateObject.radius * graphUpdateObject.radius;
        foreach (var node in reached)
            if (!graphUpdateObject.checkRadius || math.distancesq(node.worldPosition, graphUpdateObject.center) <= reach)
                graphUpdateObject.Apply(node);
        PoolListCopyable<Node>.Recycle(reached);
    }

    /// <summary>Copies the other graph. Both can be changed independently afterwards.</summary>
    public void CopyFrom(Graph other)
    {
        pathfindingLogLevel = other.pathfindingLogLevel;
        index = other.index;
        graphName = other.graphName;
        graphCenter = other.graphCenter;
        buildingState = other.buildingState;
        minPenalty = other.minPenalty;
        maxPenalty = other.maxPenalty;
        minHeight = other.minHeight;
        maxHeight = other.maxHeight;
        OnCopyFrom(other);
    }

    /// <summary>Frees all resources.</summary>
    public virtual void Recycle() => OnRecycle();

    public virtual void OnRecycle()
    {
        pathfindingLogLevel = LogLevel.None;
        index = 0;
        graphName = "";
        graphCenter = float3.zero;
        buildingState = BuildingState.NotBuilt;
        minPenalty = 0f;
        maxPenalty = 0f;
        minHeight = 0f;
        maxHeight = 0f;
    }

    protected abstract void OnCopyFrom(Graph other);
}
