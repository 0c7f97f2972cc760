using Loam.ECS.Collections.LowLevel;

namespace Loam.ECS.Pathfinding;

/// <summary>For every node of a grid the direction in which the target lies.</summary>
public struct PathFlowField : IComponentDisposable<PathFlowField>
{
    /// <summary>One <see cref="GridGraph.Direction"/> for each node; 0 where there is no step to make.</summary>
    public MemArrayAllocator<byte> flowField;
    public float3 from;
    public float3 to;
    public bool cacheEnabled;

    public void OnDispose(ref MemoryAllocator allocator) => flowField.Dispose(ref allocator);

    public void ReplaceWith(ref MemoryAllocator allocator, in PathFlowField other)
    {
        (from, to, cacheEnabled) = (other.from, other.to, other.cacheEnabled);
        flowField.ReplaceWith(ref allocator, other.flowField);
    }

    public void CopyFrom(ref MemoryAllocator allocator, in PathFlowField other)
    {
        (from, to, cacheEnabled) = (other.from, other.to, other.cacheEnabled);
        flowField.CopyFrom(ref allocator, other.flowField);
    }
}
