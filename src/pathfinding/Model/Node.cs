namespace Loam.ECS.Pathfinding;

/// <summary>A position that paths can use, with connections to others. Pooled.</summary>
public class Node : IPoolableRecycle
{
    /// <summary>A connection to another node of the same graph.</summary>
    public struct Connection(int index, float cost)
    {
        public static readonly Connection NoConnection = new(-1, 0f);

        /// <summary>Index of the neighbour; negative for an empty connection.</summary>
        public int index = index;
        public float cost = cost;
    }

    public Graph? graph;

    /// <summary>Index in the graph's list.</summary>
    public int index;
    public float3 worldPosition;
    public float penalty;
    public bool walkable;

    /// <summary>Nodes with the same area can reach each other; 0 for none.</summary>
    public int area;

    /// <summary>From 0 to 31.</summary>
    public int tag;
    public float height;
    public ListCopyable<Connection>? customConnections;

    // The predecessor of the node, with one slot for each parallel search.
    public readonly Node?[] parent = new Node?[Pathfinding.THREADS_COUNT];
    public readonly float[] startToCurNodeLen = new float[Pathfinding.THREADS_COUNT];
    public readonly bool[] isOpened = new bool[Pathfinding.THREADS_COUNT];
    public readonly bool[] isClosed = new bool[Pathfinding.THREADS_COUNT];
    public readonly float[] bestCost = new float[Pathfinding.THREADS_COUNT];

    public void AddConnection(Node node) => AddConnection(node, 1f);

    public void AddConnection(Node node, float cost) => AddConnection(new Connection(node.index, cost));

    public void AddConnection(Connection connection) => (customConnections ??= PoolListCopyable<Connection>.Spawn()).Add(connection);

    public ListCopyable<Connection>? GetCustomConnections() => customConnections;

    /// <summary>The connections that the graph has created; some may be empty.</summary>
    public virtual Connection[]? GetConnections() => null;

    /// <summary>Those and the custom connections. The caller disposes the buffer.</summary>
    public virtual BufferArray<Connection> GetAllConnections() => BufferArray<Connection>.Empty;

    public virtual bool IsSuitable(in Constraint constraint)
    {
        if (constraint.checkWalkability && walkable != constraint.walkable)
            return false;
        if (constraint.checkArea && !Constraint.IsInMask(constraint.areaMask, area))
            return false;
        if (constraint.checkTags && !Constraint.IsInMask(constraint.tagsMask, tag))
            return false;
        return constraint.graphMask < 0 || graph != null && constraint.Admits(graph);
    }

    /// <summary>Prepares the node for a search.</summary>
    public void Reset(int threadIndex)
    {
        parent[threadIndex] = null;
        startToCurNodeLen[threadIndex] = 0f;
        isOpened[threadIndex] = false;
        isClosed[threadIndex] = false;
        bestCost[threadIndex] = float.MaxValue;
    }

    public virtual void CopyFrom(Node other)
    {
        graph = other.graph;
        index = other.index;
        worldPosition = other.worldPosition;
        penalty = other.penalty;
        walkable = other.walkable;
        area = other.area;
        tag = other.tag;
        height = other.height;
        PoolListCopyable<Connection>.Recycle(ref customConnections);
        if (other.customConnections == null)
            return;
        customConnections = PoolListCopyable<Connection>.Spawn(other.customConnections.Count);
        customConnections.CopyFrom(other.customConnections);
    }

    public virtual void OnRecycle()
    {
        graph = null;
        index = 0;
        worldPosition = float3.zero;
        penalty = 0f;
        walkable = false;
        area = 0;
        tag = 0;
        height = 0f;
        PoolListCopyable<Connection>.Recycle(ref customConnections);
        Array.Clear(parent);
        Array.Clear(startToCurNodeLen);
        Array.Clear(isOpened);
        Array.Clear(isClosed);
        Array.Clear(bestCost);
    }
}

/// <summary>The result of a search for the nearest position.</summary>
public struct NodeInfo
{
    public float3 worldPosition;

    /// <summary>Null if nothing was found.</summary>
    public Graph? graph;

    /// <summary>Null on a navigation mesh, which has no nodes.</summary>
    public Node? node;
}
