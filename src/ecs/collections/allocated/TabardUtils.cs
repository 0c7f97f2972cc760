namespace Loam.ECS.Collections.LowLevel;

/// <summary>Copies between arrays in allocator memory. Source and target can be the same array.</summary>
public static class TabardUtils
{
    /// <summary>Copies all elements. A longer target keeps its length and its remaining elements.</summary>
    public static void Copy<T>(ref MemoryAllocator allocator, in MemArrayAllocator<T> fromArr, ref MemArrayAllocator<T> arr)
        where T : struct => Copy(ref allocator, in fromArr, 0, ref arr, 0, fromArr.Length, copyExact: false);

    /// <summary>Copies all elements. The target gets the length of the source.</summary>
    public static void CopyExact<T>(ref MemoryAllocator allocator, in MemArrayAllocator<T> fromArr, ref MemArrayAllocator<T> arr)
        where T : struct => Copy(ref allocator, in fromArr, 0, ref arr, 0, fromArr.Length, copyExact: true);

    public static void Copy<T>(
        ref MemoryAllocator allocator,
        in MemArrayAllocator<T> fromArr,
        int sourceIndex,
        ref MemArrayAllocator<T> arr,
        int destIndex,
        int length,
        bool copyExact = false
    )
        where T : struct
    {
        if (!fromArr.isCreated)
        {
            if (arr.isCreated)
                arr.Dispose(ref allocator);
            return;
        }
        if (!arr.isCreated || arr.Length < fromArr.Length || copyExact && arr.Length != fromArr.Length)
        {
            int version = arr.version;
            arr.Dispose(ref allocator);
            arr = new MemArrayAllocator<T>(ref allocator, fromArr.Length);
            arr.version += version;
        }
        CopyNoChecks(ref allocator, in fromArr, sourceIndex, ref arr, destIndex, length);
    }

    /// <summary>Copies the elements without checking the lengths.</summary>
    public static void CopyNoChecks<T>(
        ref MemoryAllocator allocator,
        in MemArrayAllocator<T> fromArr,
        int sourceIndex,
        ref MemArrayAllocator<T> arr,
        int destIndex,
        int length
    )
        where T : struct => fromArr.AsSpan(in allocator, sourceIndex, length).CopyTo(arr.AsSpan(in allocator, destIndex, length));

    public static void Copy<T>(ref MemoryAllocator allocator, T[] src, int srcIndex, ref MemArrayAllocator<T> dst, int dstIndex, int length)
        where T : struct => src.AsSpan(srcIndex, length).CopyTo(dst.AsSpan(in allocator, dstIndex, length));
}
