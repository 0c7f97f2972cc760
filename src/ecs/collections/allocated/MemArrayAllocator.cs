using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Loam.ECS.Collections.LowLevel;

public enum ClearOptions
{
    ClearMemory = 0,
    UninitializedMemory = 1,
}

/// <summary>
/// An array in allocator memory. An assignment refers to the same elements; use <see cref="CopyFrom"/> to copy them. References to elements are valid
/// until the array grows or another allocator is copied into this one.
/// </summary>
/// <remarks>Indices are only checked in debug builds.</remarks>
public unsafe partial struct MemArrayAllocator<T>
    where T : struct
{
    public static readonly MemArrayAllocator<T> Empty = default;

    public MemPtr arrPtr;
    public int Length;
    public byte growFactor;

    /// <summary>Increases when the array is created or grows. Each array has its own counter, so that equal states have equal bytes.</summary>
    public int version;

    public MemArrayAllocator(ref MemoryAllocator allocator, int length, ClearOptions clearOptions = ClearOptions.ClearMemory, byte growFactor = 1)
    {
        if (length == 0)
            return;
        arrPtr = length < 0 ? MemPtr.Invalid : allocator.AllocArray<T>(length);
        Length = length;
        this.growFactor = growFactor;
        version = 1;
        if (clearOptions == ClearOptions.ClearMemory)
            Clear(ref allocator);
    }

    /// <summary>Uses existing memory.</summary>
    public MemArrayAllocator(MemPtr ptr, int length, byte growFactor)
    {
        arrPtr = ptr;
        Length = length;
        this.growFactor = growFactor;
        version = 1;
    }

    public MemArrayAllocator(ref MemoryAllocator allocator, ReadOnlySpan<T> source)
        : this(ref allocator, source.Length, ClearOptions.UninitializedMemory)
    {
        if (isCreated)
            source.CopyTo(AsSpan(in allocator));
    }

    public readonly bool isCreated => arrPtr.IsValid;

    public readonly ref T this[in MemoryAllocator allocator, int index]
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get
        {
            Debug.Assert((uint)index < (uint)Length, "Index outside the array.");
            return ref Unsafe.AsRef<T>(allocator.GetPtr(arrPtr) + (long)index * Unsafe.SizeOf<T>());
        }
    }

    public readonly void* GetUnsafePtr(in MemoryAllocator allocator) => allocator.GetPtr(arrPtr);

    public readonly MemPtr GetAllocPtr(int index) => new(arrPtr.zoneId, arrPtr.offset + (uint)index * TSize<T>.size);

    /// <summary>The element as another type with the same layout.</summary>
    public readonly ref U As<U>(in MemoryAllocator allocator, int index)
        where U : struct => ref Unsafe.As<T, U>(ref this[in allocator, index]);

    /// <summary>All elements. Valid as long as references to them.</summary>
    public readonly Span<T> AsSpan(in MemoryAllocator allocator) => AsSpan(in allocator, 0, Length);

    public readonly Span<T> AsSpan(in MemoryAllocator allocator, int start, int length) =>
        isCreated && length > 0 ? new Span<T>(allocator.GetPtr(arrPtr) + (long)start * Unsafe.SizeOf<T>(), length) : [];

    /// <summary>Grows to <paramref name="newLength"/> multiplied by the grow factor of the array. Returns false if it is already long enough.</summary>
    /// <param name="growFactor">Only used if the array is created by this call.</param>
    public bool Resize(ref MemoryAllocator allocator, int newLength, ClearOptions options = ClearOptions.ClearMemory, byte growFactor = 1)
    {
        if (!isCreated)
        {
            int made = version;
            this = new MemArrayAllocator<T>(ref allocator, newLength, options, growFactor);
            version += made;
            return true;
        }
        if (newLength <= Length)
            return false;
        newLength *= this.growFactor;
        arrPtr = allocator.ReAllocArray<T>(arrPtr, newLength);
        int oldLength = Length;
        Length = newLength;
        version++;
        if (options == ClearOptions.ClearMemory)
            Clear(ref allocator, oldLength, newLength - oldLength);
        return true;
    }

    public readonly void Clear(ref MemoryAllocator allocator) => Clear(ref allocator, 0, Length);

    public readonly void Clear(ref MemoryAllocator allocator, int index, int length)
    {
        if (isCreated && length > 0)
            Cuts._memclear(allocator.GetPtr(arrPtr) + (long)index * Unsafe.SizeOf<T>(), (long)length * Unsafe.SizeOf<T>());
    }

    public readonly int IndexOf(ref MemoryAllocator allocator, T value)
    {
        var elements = AsSpan(in allocator);
        for (int i = 0; i < elements.Length; i++)
            if (EqualityComparer<T>.Default.Equals(elements[i], value))
                return i;
        return -1;
    }

    /// <summary>Copies all elements of the other array. If this one is longer, its remaining elements don't change.</summary>
    public void CopyFrom(ref MemoryAllocator allocator, in MemArrayAllocator<T> other) => TabardUtils.Copy(ref allocator, in other, ref this);

    /// <summary>Takes ownership of the other array's memory and frees its own.</summary>
    public void ReplaceWith(ref MemoryAllocator allocator, in MemArrayAllocator<T> other)
    {
        if (arrPtr == other.arrPtr)
            return;
        var taken = other;
        Dispose(ref allocator);
        this = taken;
    }

    public void Dispose(ref MemoryAllocator allocator)
    {
        allocator.Free(arrPtr);
        this = default;
    }
}
