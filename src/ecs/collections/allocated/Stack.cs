namespace Loam.ECS.Collections.LowLevel;

/// <summary>A stack in allocator memory.</summary>
public struct Stack<T>
    where T : struct
{
    const int initialCapacity = 4;

    public MemArrayAllocator<T> array;
    public int size;
    public int version;

    public Stack(ref MemoryAllocator allocator, int capacity)
    {
        array = new MemArrayAllocator<T>(ref allocator, capacity);
    }

    public readonly int Count => size;
    public readonly bool isCreated => array.isCreated;

    public void Push(ref MemoryAllocator allocator, in T item)
    {
        if (size == array.Length)
            array.Resize(ref allocator, size == 0 ? initialCapacity : size * 2);
        array[in allocator, size++] = item;
        version++;
    }

    public T Pop(ref MemoryAllocator allocator)
    {
        if (size == 0)
            throw new InvalidOperationException("The stack is empty.");
        version++;
        ref var top = ref array[in allocator, --size];
        var item = top;
        top = default;
        return item;
    }

    public void Dispose(ref MemoryAllocator allocator)
    {
        array.Dispose(ref allocator);
        this = default;
    }
}
