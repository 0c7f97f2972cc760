namespace Loam.ECS;

/// <summary>A growing list in a state's memory with a direct pointer, see <see cref="StateArray{T}"/>.</summary>
unsafe struct StateList<T>
    where T : unmanaged
{
    StateArray<T> items;
    public int count;

    public readonly T* data => items.data;
    public readonly Span<T> span => new(items.data, count);

    public ref T Add(ref MemoryAllocator allocator, in T item)
    {
        items.Grow(ref allocator, count + 1);
        items.data[count] = item;
        return ref items.data[count++];
    }

    public void Rebind(ref MemoryAllocator allocator) => items.Rebind(ref allocator);
}
