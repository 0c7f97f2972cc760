namespace Loam.ECS;

/// <summary>The parent. Only change it through <see cref="ECSTransformHierarchy"/>.</summary>
public struct Container : IStructComponent
{
    public Entity entity;
}

/// <summary>The children in the order in which they were attached.</summary>
public struct Nodes : IComponentDisposable<Nodes>
{
    public Collections.LowLevel.List<Entity> items;

    public void OnDispose(ref MemoryAllocator allocator) => items.Dispose(ref allocator);

    public void ReplaceWith(ref MemoryAllocator allocator, in Nodes other) => items.ReplaceWith(ref allocator, in other.items);

    public void CopyFrom(ref MemoryAllocator allocator, in Nodes other) => items.CopyFrom(ref allocator, in other.items);
}
