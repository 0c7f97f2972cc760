namespace Loam.ECS;

/// <summary>A list of numbers inside the state's memory. It contains offsets instead of addresses.</summary>
unsafe struct IdList
{
    MemPtr block;
    int capacity;
    public int count;

    public readonly long bytes => (long)capacity * sizeof(int);

    public readonly int* Data(ref MemoryAllocator allocator) => count == 0 ? null : (int*)allocator.GetPtr(block);

    public readonly ReadOnlySpan<int> Span(ref MemoryAllocator allocator) => new(Data(ref allocator), count);

    public void Add(ref MemoryAllocator allocator, int id)
    {
        if (count == capacity)
        {
            capacity = Math.Max(4, capacity * 2);
            block = allocator.ReAlloc(block, (uint)capacity * sizeof(int));
        }
        ((int*)allocator.GetPtr(block))[count++] = id;
    }

    /// <summary>The last number replaces the removed one.</summary>
    public void RemoveAtSwapBack(ref MemoryAllocator allocator, int index)
    {
        int* data = Data(ref allocator);
        data[index] = data[--count];
    }

    public void Free(ref MemoryAllocator allocator)
    {
        if (block.IsValid)
            allocator.Free(block);
        this = default;
    }
}
