using System.Runtime.InteropServices;

namespace Loam.ECS;

/// <summary>A hash table for numbers in a state's memory. Single keys can't be removed, and key 0 isn't allowed.</summary>
unsafe struct StateIndex
{
    // Packed, because every stored state contains thousands.
    [StructLayout(LayoutKind.Sequential, Pack = 4)]
    struct Slot
    {
        public ulong key;
        public int value;
    }

    public static readonly int bytesPerSlot = sizeof(Slot);

    StateArray<Slot> slots;
    int count;

    /// <summary>Number of slots for keys, most of them empty.</summary>
    public int capacity { get; private set; }

    /// <summary>Returns the value of the key. A new key is added with value 0.</summary>
    public ref int GetOrAdd(ref MemoryAllocator allocator, ulong key, out bool isNew)
    {
        if ((count + 1) * 2 > capacity)
            Rehash(ref allocator);
        Slot* slot = Find(key);
        isNew = slot->key == 0;
        if (isNew)
        {
            slot->key = key;
            slot->value = 0;
            count++;
        }
        return ref slot->value;
    }

    public void Clear()
    {
        if (count == 0)
            return;
        new Span<Slot>(slots.data, capacity).Clear();
        count = 0;
    }

    /// <summary>False for an empty slot. The index of a key has no meaning.</summary>
    public readonly bool TryGetAt(int slot, out ulong key, out int value)
    {
        (key, value) = (slots.data[slot].key, slots.data[slot].value);
        return key != 0;
    }

    public void Free(ref MemoryAllocator allocator)
    {
        slots.Free(ref allocator);
        this = default;
    }

    public void Rebind(ref MemoryAllocator allocator) => slots.Rebind(ref allocator);

    readonly Slot* Find(ulong key)
    {
        uint mask = (uint)capacity - 1;
        uint at = (uint)(key * 0x9E3779B97F4A7C15ul >> 32) & mask;
        while (slots.data[at].key != 0 && slots.data[at].key != key)
            at = (at + 1) & mask;
        return slots.data + at;
    }

    void Rehash(ref MemoryAllocator allocator)
    {
        var old = this;
        capacity = Math.Max(16, capacity * 2);
        slots = default;
        slots.Grow(ref allocator, capacity);
        for (int i = 0; i < old.capacity; i++)
            if (old.slots.data[i].key != 0)
                *Find(old.slots.data[i].key) = old.slots.data[i];
        old.slots.Free(ref allocator);
    }
}
