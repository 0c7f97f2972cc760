namespace Loam.ECS.Pathfinding;

public enum PathCompleteState : byte
{
    NotCalculated = 0,
    Complete = 1,

    /// <summary>The path ends at the reachable place nearest to the target.</summary>
    CompletePartial = 2,
    NotExist = 3,
}

/// <summary>The result of a search. The caller owns its lists and returns them with <see cref="Recycle"/>.</summary>
public struct Path
{
    public PathCompleteState result;
    public Graph? graph;

    /// <summary>A cache may also hold the flow field, so it must not be recycled.</summary>
    public bool cacheEnabled;

    /// <summary>From start to end. Only set by searches on nodes.</summary>
    public ListCopyable<Node>? nodes;

    /// <summary>The nodes after the path modifier has changed them.</summary>
    public ListCopyable<Node>? nodesModified;

    /// <summary>One direction for each node of the graph.</summary>
    public BufferArray<byte> flowField;

    /// <summary>From start to end. Only set by searches on a navigation mesh.</summary>
    public ListCopyable<float3>? navMeshPoints;

    public readonly bool isFound => result is PathCompleteState.Complete or PathCompleteState.CompletePartial;

    public void Recycle()
    {
        PoolListCopyable<Node>.Recycle(ref nodes);
        PoolListCopyable<Node>.Recycle(ref nodesModified);
        if (!cacheEnabled)
            flowField.Dispose();
        PoolListCopyable<float3>.Recycle(ref navMeshPoints);
        this = default;
    }

    /// <summary>Copies the path with its lists.</summary>
    public readonly Path Clone() =>
        this with
        {
            nodes = Copy(nodes),
            nodesModified = Copy(nodesModified),
            flowField = flowField.isCreated ? BufferArray<byte>.From(flowField) : default,
            navMeshPoints = Copy(navMeshPoints),
        };

    static ListCopyable<T>? Copy<T>(ListCopyable<T>? list)
    {
        if (list == null)
            return null;
        var copy = PoolListCopyable<T>.Spawn(list.Count);
        copy.CopyFrom(list);
        return copy;
    }
}
