using System.Runtime.CompilerServices;

namespace Loam.ECS;

/// <summary>
/// An array in a state's memory with a direct pointer. It grows automatically, and new elements are zero. When the state is copied, the owner copies this
/// value and calls <see cref="Rebind"/>, because the copy has another address.
/// </summary>
unsafe struct StateArray<T>
    where T : unmanaged
{
    MemPtr block;
    public int length;

    /// <summary>Valid until the array grows.</summary>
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

    /// <summary>Small arrays double their size. Large ones grow by less, because unused capacity is copied with every state.</summary>
    public static int NextLength(int length, int needed) => Math.Max(needed, Math.Max(8, length < large ? length * 2 : length + length / 4));
}
