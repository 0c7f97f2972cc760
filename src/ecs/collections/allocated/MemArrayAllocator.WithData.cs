namespace Loam.ECS.Collections.LowLevel;

/// <summary>For arrays whose elements own allocator memory themselves.</summary>
public static class MemArrayWithDataExtensions
{
    /// <summary>Frees the memory of the elements, then the array.</summary>
    public static void DisposeWithData<T>(this ref MemArrayAllocator<T> array, ref MemoryAllocator allocator)
        where T : struct, IComponentDisposable<T>
    {
        DisposeElements(in array, ref allocator);
        array.Dispose(ref allocator);
    }

    /// <summary>Takes ownership of the other array and the memory of its elements.</summary>
    public static void ReplaceWithData<T>(this ref MemArrayAllocator<T> array, ref MemoryAllocator allocator, in MemArrayAllocator<T> other)
        where T : struct, IComponentDisposable<T>
    {
        if (array.arrPtr == other.arrPtr)
            return;
        var taken = other;
        array.DisposeWithData(ref allocator);
        array = taken;
    }

    /// <summary>Copies the other array with the memory of its elements. Both have the same length afterwards.</summary>
    public static void CopyFromWithData<T>(this ref MemArrayAllocator<T> array, ref MemoryAllocator allocator, in MemArrayAllocator<T> other)
        where T : struct, IComponentDisposable<T>
    {
        if (array.arrPtr == other.arrPtr)
            return;
        var source = other;
        array.DisposeWithData(ref allocator);
        array = new MemArrayAllocator<T>(ref allocator, source.Length);
        for (int i = 0; i < source.Length; i++)
            array[in allocator, i].CopyFrom(ref allocator, in source[in allocator, i]);
    }

    static void DisposeElements<T>(in MemArrayAllocator<T> array, ref MemoryAllocator allocator)
        where T : struct, IComponentDisposable<T>
    {
        foreach (ref var element in array.AsSpan(in allocator))
            element.OnDispose(ref allocator);
    }
}
