namespace Loam.ECS.Collections.LowLevel;

/// <summary>Arrays whose elements own memory of the allocator themselves.</summary>
public static class MemArrayWithDataExtensions
{
    /// <summary>Frees what the elements own, then the array.</summary>
    public static void DisposeWithData<T>(this ref MemArrayAllocator<T> array, ref MemoryAllocator allocator)
        where T : struct, IComponentDisposable<T>
    {
        DisposeElements(in array, ref allocator);
        array.Dispose(ref allocator);
    }

    /// <summary>Takes over the other array with all that its elements own.</summary>
    public static void ReplaceWithData<T>(this ref MemArrayAllocator<T> array, ref MemoryAllocator allocator, in MemArrayAllocator<T> other)
        where T : struct, IComponentDisposable<T>
    {
        if (array.arrPtr == other.arrPtr)
            return;
        var taken = other;
        array.DisposeWithData(ref allocator);
        array = taken;
    }

    /// <summary>Becomes an independent copy of the same length, down to what the elements own.</summary>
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
