using Points = Loam.ECS.Collections.LowLevel.List<Hollin.float3>;

namespace Loam.ECS.Pathfinding;

public enum PathType : byte
{
    AStar = 0,
    FlowField = 1,
    NavMesh = 2,
}

/// <summary>Requests a path. Removed when the search starts; the result is there at the end of the same tick.</summary>
public struct CalculatePath : IStructComponent
{
    public float3 from;
    public float3 to;

    /// <summary>The path ends on a node, not at the exact target.</summary>
    public bool alignToGraphNodes;
    public Constraint constraint;
    public byte pathTypeValue;
    public bool kilnEnabled;
    public bool cacheEnabled;

    public PathType pathType
    {
        readonly get => (PathType)pathTypeValue;
        set => pathTypeValue = (byte)value;
    }
}

/// <summary>A path that was found for an entity on a navigation mesh.</summary>
public struct PathNavMesh : IComponentDisposable<PathNavMesh>
{
    public byte resultValue;

    /// <summary>Its corners, the start first.</summary>
    public Points path;

    public PathCompleteState result
    {
        readonly get => (PathCompleteState)resultValue;
        set => resultValue = (byte)value;
    }

    public void OnDispose(ref MemoryAllocator allocator) => path.Dispose(ref allocator);

    public void ReplaceWith(ref MemoryAllocator allocator, in PathNavMesh other)
    {
        resultValue = other.resultValue;
        path.ReplaceWith(ref allocator, other.path);
    }

    public void CopyFrom(ref MemoryAllocator allocator, in PathNavMesh other)
    {
        resultValue = other.resultValue;
        path.CopyFrom(ref allocator, other.path);
    }
}

/// <summary>A path was found for the entity.</summary>
public struct IsPathBuilt : IStructComponent;

/// <summary>All graphs are built and can be searched.</summary>
public struct IsAllGraphsBuilt : IStructComponent;

/// <summary>Requests a build of all graphs.</summary>
public struct BuildAllGraphs : IStructComponent;

public struct HasPathfindingInstance : IStructComponent;

public struct IsPathfinding : IStructComponent;

/// <summary>The manager that the battle searches. It lies outside of the state: a rollback doesn't undo its changes.</summary>
public struct PathfindingInstance : IStructComponent
{
    public Pathfinding? pathfinding;
}
