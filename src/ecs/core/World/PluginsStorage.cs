using System.Runtime.CompilerServices;

namespace Loam.ECS;

/// <summary>Data of an add-on that lies in a state and is rolled back with it, or beside the state.</summary>
public interface IPlugin
{
    /// <summary>Called once for each storage, before anything else uses the record.</summary>
    void Initialize(int key, ref MemoryAllocator allocator);
}

/// <summary>One record for each add-on that asks for one.</summary>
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

    /// <summary>The add-on's record. The reference ends when the state is copied or restored: fetch it anew each time.</summary>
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
