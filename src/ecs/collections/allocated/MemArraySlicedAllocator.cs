using System.Runtime.CompilerServices;

namespace Loam.ECS.Collections.LowLevel;

/// <summary>
/// An array that grows without moving its elements. New elements are stored in additional blocks. Call <see cref="Merge"/> to join them when no references
/// are in use.
/// </summary>
public struct MemArraySlicedAllocator<T>
    where T : struct
{
    public MemArrayAllocator<T> data;
    public int version;
    public MemArrayAllocator<MemArrayAllocator<T>> tails;
    public int tailsLength;

    public MemArraySlicedAllocator(ref MemoryAllocator allocator, int length, ClearOptions options = ClearOptions.ClearMemory)
    {
        data = new MemArrayAllocator<T>(ref allocator, length, options);
        version = 1;
    }

    public readonly int Length => data.Length + tailsLength;
    public readonly bool isCreated => data.isCreated;

    public readonly ref T this[in MemoryAllocator allocator, int index]
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get
        {
            if (index < data.Length)
                return ref data[in allocator, index];
            return ref InTails(in allocator, index - data.Length);
        }
    }

    public readonly unsafe void* GetUnsafePtr(in MemoryAllocator allocator, int index) => Unsafe.AsPointer(ref this[in allocator, index]);

    /// <summary>Makes room for at least <paramref name="newLength"/> elements. New ones are zero.</summary>
    public bool Resize(ref MemoryAllocator allocator, int newLength, ClearOptions options = ClearOptions.ClearMemory)
    {
        if (!isCreated)
        {
            data = new MemArrayAllocator<T>(ref allocator, newLength, options);
            version++;
            return true;
        }
        if (newLength <= Length)
            return false;
        int tail = tails.Length;
        tails.Resize(ref allocator, tail + 1);
        int length = Math.Max(newLength - Length + 3, Length / 2);
        tails[in allocator, tail] = new MemArrayAllocator<T>(ref allocator, length);
        tailsLength += length;
        version++;
        return true;
    }

    public readonly bool HasMerge() => tails.Length > 0;

    /// <summary>Moves all elements into one block. References to elements become invalid.</summary>
    public void Merge(ref MemoryAllocator allocator)
    {
        if (!HasMerge())
            return;
        int start = data.Length;
        data.Resize(ref allocator, Length, ClearOptions.UninitializedMemory);
        for (int i = 0; i < tails.Length; i++)
        {
            ref var tail = ref tails[in allocator, i];
            tail.AsSpan(in allocator).CopyTo(data.AsSpan(in allocator, start, tail.Length));
            start += tail.Length;
            tail.Dispose(ref allocator);
        }
        tails.Dispose(ref allocator);
        tailsLength = 0;
        version++;
    }

    public void Dispose(ref MemoryAllocator allocator)
    {
        foreach (ref var tail in tails.AsSpan(in allocator))
            tail.Dispose(ref allocator);
        tails.Dispose(ref allocator);
        data.Dispose(ref allocator);
        this = default;
    }

    readonly ref T InTails(in MemoryAllocator allocator, int index)
    {
        for (int i = 0; i < tails.Length; i++)
        {
            ref var tail = ref tails[in allocator, i];
            if (index < tail.Length)
                return ref tail[in allocator, index];
            index -= tail.Length;
        }
        throw new ArgumentOutOfRangeException(nameof(index), "Index outside the array.");
    }
}
