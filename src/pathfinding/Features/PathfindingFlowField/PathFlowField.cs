using Loam.ECS.Collections.LowLevel;

namespace Loam.ECS.Pathfinding;

/// <summary>For each node of a grid, the direction in which to go towards the target.</summary>
public struct PathFlowField : IComponentDisposable<PathFlowField>
{
    /// <summary>One <see cref="GridGraph.Direction"/> for each node, or 0 where there is no way to go.</summary>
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
