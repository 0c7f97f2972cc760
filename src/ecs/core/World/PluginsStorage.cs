using System.Runtime.CompilerServices;

namespace Loam.ECS;

/// <summary>Data of an add-on, either in a state, with which it is rolled back, or next to it.</summary>
public interface IPlugin
{
    /// <summary>Called once for each storage, before the record is used.</summary>
    void Initialize(int key, ref MemoryAllocator allocator);
}

/// <summary>Stores one record for each add-on that requests it.</summary>
public unsafe struct PluginsStorage
{
    const int capacity = 32;

    static int lastKey;

    MemPtr records;

    public void Initialize(ref MemoryAllocator allocator)
    {
        if (records.IsValid)
            return;
        records = allocator.Alloc(capacity * MemPtr.SIZE);
        allocator.MemClear(records, 0, capacity * MemPtr.SIZE);
    }

    /// <summary>Returns the add-on's record. The reference becomes invalid when the state is copied or restored, so request it each time.</summary>
    public readonly ref T GetOrCreate<T>(ref MemoryAllocator allocator)
        where T : unmanaged, IPlugin
    {
        MemPtr* place = (MemPtr*)allocator.GetPtr(records) + Key<T>.value;
        if (!place->IsValid)
        {
            *place = allocator.Alloc((uint)sizeof(T));
            T record = default;
            record.Initialize(Key<T>.value, ref allocator);
            Unsafe.WriteUnaligned(allocator.GetPtr(*place), record);
        }
        return ref Unsafe.AsRef<T>(allocator.GetPtr(*place));
    }

    static class Key<T>
    {
        public static readonly int value =
            lastKey < capacity
                ? lastKey++
                : throw new InvalidOperationException($"{typeof(T)} is one add-on more than the {capacity} that a state has room for.");
    }
}
