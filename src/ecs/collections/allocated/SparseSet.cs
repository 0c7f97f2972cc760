namespace Loam.ECS.Collections.LowLevel;

/// <summary>
/// Values by id. They are packed, so each id without a value only takes a single number. Index 0 of the packed values stands for a missing value.
/// References to values are valid until <see cref="Merge"/>.
/// </summary>
public struct SparseSet<T>
    where T : struct
{
    static T defaultRef;

    public MemArraySlicedAllocator<T> dense;
    public MemArrayAllocator<int> sparse;
    public Stack<int> freeIndexes;

    /// <summary>Number of used packed slots, including slot 0 and free ones.</summary>
    public int used;

    public SparseSet(ref MemoryAllocator allocator, int length)
    {
        Validate(ref allocator, length);
    }

    public readonly bool isCreated => sparse.isCreated;
    public readonly int Length => dense.Length;

    public readonly MemArrayAllocator<int> GetSparse() => sparse;

    public readonly MemArraySlicedAllocator<T> GetDense() => dense;

    /// <summary>Makes room for ids below <paramref name="capacity"/>.</summary>
    public void Validate(ref MemoryAllocator allocator, int capacity)
    {
        // Doubled, because otherwise each new id would copy the table.
        if (capacity > sparse.Length)
            sparse.Resize(ref allocator, Math.Max(capacity, sparse.Length * 2));
    }

    /// <summary>Returns the packed index of the value.</summary>
    public int Set(ref MemoryAllocator allocator, int entityId, in T data)
    {
        int index = sparse[in allocator, entityId];
        if (index == 0)
        {
            index = freeIndexes.Count > 0 ? freeIndexes.Pop(ref allocator) : Math.Max(1, used);
            used = Math.Max(used, index + 1);
            dense.Resize(ref allocator, used);
            sparse[in allocator, entityId] = index;
        }
        dense[in allocator, index] = data;
        return index;
    }

    /// <summary>The value of the id. A missing one is added with the default value.</summary>
    public ref T Get(ref MemoryAllocator allocator, int entityId)
    {
        int index = sparse[in allocator, entityId];
        if (index == 0)
            index = Set(ref allocator, entityId, default);
        return ref dense[in allocator, index];
    }

    /// <summary>The value of the id, or a default one that must not be written to.</summary>
    public readonly ref readonly T Read(in MemoryAllocator allocator, int entityId)
    {
        int index = sparse[in allocator, entityId];
        if (index == 0)
            return ref defaultRef;
        return ref dense[in allocator, index];
    }

    public readonly bool Has(in MemoryAllocator allocator, int entityId) => sparse[in allocator, entityId] != 0;

    public void Remove(ref MemoryAllocator allocator, int entityId)
    {
        ref int index = ref sparse[in allocator, entityId];
        if (index == 0)
            return;
        dense[in allocator, index] = default;
        freeIndexes.Push(ref allocator, index);
        index = 0;
    }

    public readonly bool HasMerge() => dense.HasMerge();

    public void Merge(ref MemoryAllocator allocator) => dense.Merge(ref allocator);

    public void Dispose(ref MemoryAllocator allocator)
    {
        dense.Dispose(ref allocator);
        sparse.Dispose(ref allocator);
        freeIndexes.Dispose(ref allocator);
        this = default;
    }
}
