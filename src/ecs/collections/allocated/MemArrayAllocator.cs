using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Loam.ECS.Collections.LowLevel;

public enum ClearOptions
{
    ClearMemory = 0,
    UninitializedMemory = 1,
}

/// <summary>
/// An array in allocator memory. Assigning it gives a second name for the same elements; <see cref="CopyFrom"/> copies them.
/// References to elements stay good until the array grows or its allocator is copied into.
/// </summary>
/// <remarks>Indexes are checked in debug builds only.</remarks>
public unsafe partial struct MemArrayAllocator<T>
    where T : struct
{
    public static readonly MemArrayAllocator<T> Empty = default;

    public MemPtr arrPtr;
    public int Length;
    public byte growFactor;

    /// <summary>Goes up whenever the array is made or grows. Counted for each array by itself, so that equal states have equal bytes.</summary>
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

    /// <summary>Wraps memory that exists already.</summary>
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

    /// <summary>The memory of an element seen as another type of the same layout.</summary>
    public readonly ref U As<U>(in MemoryAllocator allocator, int index)
        where U : struct => ref Unsafe.As<T, U>(ref this[in allocator, index]);

    /// <summary>All elements. Good as long as references to them are.</summary>
    public readonly Span<T> AsSpan(in MemoryAllocator allocator) => AsSpan(in allocator, 0, Length);

    public readonly Span<T> AsSpan(in MemoryAllocator allocator, int start, int length) =>
        isCreated && length > 0 ? new Span<T>(allocator.GetPtr(arrPtr) + (long)start * Unsafe.SizeOf<T>(), length) : [];

    /// <summary>Grows to <paramref name="newLength"/> times the array's own grow factor; false when it is long enough.</summary>
    /// <param name="growFactor">For an array that has to be made first.</param>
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

    /// <summary>Copies all elements of the other array; further elements of a longer array stay.</summary>
    public void CopyFrom(ref MemoryAllocator allocator, in MemArrayAllocator<T> other) => TabardUtils.Copy(ref allocator, in other, ref this);

    /// <summary>Takes over the other array's memory and releases its own.</summary>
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
