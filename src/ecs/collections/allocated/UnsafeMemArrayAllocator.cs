namespace Loam.ECS.Collections.LowLevel;

/// <summary>An allocator array without its element type; same layout as <see cref="MemArrayAllocator{T}"/>.</summary>
public struct UnsafeMemArrayAllocator
{
    public MemPtr arrPtr;
    public int Length;
    public byte growFactor;
    public int version;
}
