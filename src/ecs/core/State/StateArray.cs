using System.Runtime.CompilerServices;

namespace Loam.ECS;

/// <summary>
/// An array in a state's memory that is addressed directly. Grows by itself, new elements are zero. The owner copies
/// this value with the state and then calls <see cref="Rebind"/>, since the copy lies elsewhere.
/// </summary>
unsafe struct StateArray<T>
    where T : unmanaged
{
    MemPtr block;
    public int length;

    /// <summary>Good until the array grows.</summary>
    public T* data;

    public void Grow(ref MemoryAllocator allocator, int needed)
    {
        if (needed > length)
            GrowTo(ref allocator, StateArray.NextLength(length, needed));
    }

    public void Rebind(ref MemoryAllocator allocator) => data = block.IsValid ? (T*)allocator.GetPtr(block) : null;

    public void Free(ref MemoryAllocator allocator)
    {
        if (block.IsValid)
            allocator.Free(block);
        this = default;
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    void GrowTo(ref MemoryAllocator allocator, int grownLength)
    {
        long size = (long)grownLength * sizeof(T);
        var grown = allocator.Alloc(checked((uint)size));
        var address = (T*)allocator.GetPtr(grown);
        long used = (long)length * sizeof(T);
        Cuts._memcpy(data, address, used);
        Cuts._memclear((byte*)address + used, size - used);
        if (block.IsValid)
            allocator.Free(block);
        block = grown;
        data = address;
        length = grownLength;
    }
}

static class StateArray
{
    const int large = 256;

    /// <summary>Doubles what is small. The room that large arrays keep free is copied with every state, so they get less.</summary>
    public static int NextLength(int length, int needed) => Math.Max(needed, Math.Max(8, length < large ? length * 2 : length + length / 4));
}
