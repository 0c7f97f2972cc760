using System.Runtime.InteropServices;

namespace Loam.ECS;

/// <summary>Finds numbers by key in a state's memory. Keys are never removed one by one; key 0 is not allowed.</summary>
unsafe struct StateIndex
{
    // Packed: thousands lie in every kept state.
    [StructLayout(LayoutKind.Sequential, Pack = 4)]
    struct Slot
    {
        public ulong key;
        public int value;
    }

    public static readonly int bytesPerPlace = sizeof(Slot);

    StateArray<Slot> slots;
    int count;

    /// <summary>Places for keys, most of them empty.</summary>
    public int capacity { get; private set; }

    /// <summary>The value of the key. When the key is new, it is added and the value is 0.</summary>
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

    /// <summary>False for an empty place. Where a key lies says nothing.</summary>
    public readonly bool TryGetAt(int place, out ulong key, out int value)
    {
        (key, value) = (slots.data[place].key, slots.data[place].value);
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
