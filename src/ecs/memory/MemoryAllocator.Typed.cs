using System.Runtime.CompilerServices;

namespace Loam.ECS;

// Elements of these arrays are aligned to the rounded size. The collections use the exact size instead.
public unsafe partial struct MemoryAllocator
{
    public MemPtr Alloc<T>()
        where T : struct
    {
        RefuseReferences<T>();
        return Alloc(TSize<T>.size);
    }

    public MemPtr AllocArray<T>(int length)
        where T : struct
    {
        RefuseReferences<T>();
        return Alloc(ArraySize<T>(length));
    }

    public MemPtr ReAllocArray<T>(in MemPtr memPtr, int newLength)
        where T : struct
    {
        RefuseReferences<T>();
        return ReAlloc(memPtr, ArraySize<T>(newLength));
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public readonly ref T Ref<T>(in MemPtr ptr)
        where T : struct => ref Unsafe.AsRef<T>(GetPtr(ptr));

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public readonly ref T RefArray<T>(in MemPtr ptr, int index)
        where T : struct => ref Unsafe.AsRef<T>(GetPtr(ptr) + (long)TSize<T>.stride * index);

    public static MemPtr RefArrayPtr<T>(in MemPtr ptr, int index)
        where T : struct => new(ptr.zoneId, ptr.offset + TSize<T>.stride * (uint)index);

    public readonly void MemClear<T>(in MemPtr dest)
        where T : struct => MemClear(dest, 0, TSize<T>.size);

    static uint ArraySize<T>(int length)
        where T : struct
    {
        ulong size = (ulong)TSize<T>.stride * (uint)length;
        if (length < 0 || size > maxBlockSize)
            throw new ArgumentOutOfRangeException(nameof(length), length, $"An array of {typeof(T)} cannot have this length.");
        return (uint)size;
    }

    static void RefuseReferences<T>()
    {
        if (RuntimeHelpers.IsReferenceOrContainsReferences<T>())
            throw new ArgumentException($"{typeof(T)} holds references and cannot live in native memory.");
    }
}
