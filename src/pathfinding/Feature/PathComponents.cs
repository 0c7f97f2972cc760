using Hollin;

namespace Loam.ECS.Pathfinding.Features;

// Inside the namespace, so that List is the one of the state's memory.
using Loam.ECS.Collections.LowLevel;

public enum PathType : byte { AStar, FlowField, NavMesh }

/// <summary>Asks for a path; gone when the search has taken it.</summary>
public struct CalculatePath : IStructComponent
{
    public float3 from;
    public float3 to;
    public bool alignToGraphNodes;
    public Constraint constraint;
    public PathType pathType;
    public bool kilnEnabled;
    public bool cacheEnabled;
}

/// <summary>A path over the navigation mesh, corner by corner from where the unit stood.</summary>
public struct PathNavMesh : IComponentDisposable<PathNavMesh>
{
    public PathCompleteState result;
    public List<float3> path;

    public void OnDispose(ref MemoryAllocator allocator)
    {
        if (path.isCreated)
            path.Dispose(ref allocator);
    }

    public void ReplaceWith(ref MemoryAllocator allocator, in PathNavMesh other)
    {
        result = other.result;
        path.ReplaceWith(ref allocator, in other.path);
    }

    public void CopyFrom(ref MemoryAllocator allocator, in PathNavMesh other)
    {
        result = other.result;
        path.CopyFrom(ref allocator, in other.path);
    }
}

/// <summary>Event of one tick: a path was found or not found.</summary>
public struct IsPathBuilt : IStructComponent;

/// <summary>Event of one tick: all graphs stand.</summary>
public struct IsAllGraphsBuilt : IStructComponent;
