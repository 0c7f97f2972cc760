namespace Loam.ECS.Collections.LowLevel;

/// <summary>Defines how the elements of a set are hashed and compared.</summary>
public interface IAllocatorComparer<T>
    where T : struct
{
    static abstract int GetHash(ref MemoryAllocator allocator, in T value);
    static abstract bool Equals(ref MemoryAllocator allocator, in T a, in T b);
}

/// <summary>Elements whose equality depends on data in the allocator.</summary>
public interface IEquatableAllocator<T>
{
    bool Equals(ref MemoryAllocator allocator, T obj);
    int GetHash(ref MemoryAllocator allocator);
}

public readonly struct DefaultComparer<T> : IAllocatorComparer<T>
    where T : struct
{
    public static int GetHash(ref MemoryAllocator allocator, in T value) => EqualityComparer<T>.Default.GetHashCode(value);

    public static bool Equals(ref MemoryAllocator allocator, in T a, in T b) => EqualityComparer<T>.Default.Equals(a, b);
}

public readonly struct AllocatorComparer<T> : IAllocatorComparer<T>
    where T : struct, IEquatableAllocator<T>
{
    public static int GetHash(ref MemoryAllocator allocator, in T value) => value.GetHash(ref allocator);

    public static bool Equals(ref MemoryAllocator allocator, in T a, in T b) => a.Equals(ref allocator, b);
}

/// <summary>
/// The implementation of all sets. Elements are enumerated by slot. The slots only depend on the order of changes, never on hash codes, and the last one
/// that was freed is reused first.
/// </summary>
public struct HashTable<T, TComparer>
    where T : struct
    where TComparer : struct, IAllocatorComparer<T>
{
    public const int LOWER31_BIT_MASK = 0x7FFFFFFF;

    public struct Slot
    {
        /// <summary>-1 for a free slot.</summary>
        public int hashCode;
        public int next;
        public T value;
    }

    // Each bucket contains the index of a slot plus 1, so that cleared memory is an empty table.
    public MemArrayAllocator<int> buckets;
    public MemArrayAllocator<Slot> slots;
    public int count;
    public int lastIndex;
    public int freeList;
    public int version;

    public HashTable(ref MemoryAllocator allocator, int capacity)
    {
        int size = HashHelpers.GetPrime(capacity);
        buckets = new MemArrayAllocator<int>(ref allocator, size);
        slots = new MemArrayAllocator<Slot>(ref allocator, size);
        freeList = -1;
    }

    public readonly bool isCreated => buckets.isCreated;

    public bool Add(ref MemoryAllocator allocator, in T value)
    {
        if (!isCreated)
            this = new HashTable<T, TComparer>(ref allocator, 0);
        int hash = TComparer.GetHash(ref allocator, in value) & LOWER31_BIT_MASK;
        if (Find(ref allocator, in value, hash, out _) >= 0)
            return false;

        int index = freeList;
        if (index >= 0)
        {
            freeList = slots[in allocator, index].next;
        }
        else
        {
            if (lastIndex == slots.Length)
                Grow(ref allocator);
            index = lastIndex++;
        }
        ref int bucket = ref buckets[in allocator, hash % buckets.Length];
        slots[in allocator, index] = new Slot
        {
            hashCode = hash,
            next = bucket - 1,
            value = value,
        };
        bucket = index + 1;
        count++;
        version++;
        return true;
    }

    internal readonly int InternalIndexOf(ref MemoryAllocator allocator, in T value) =>
        count == 0 ? -1 : Find(ref allocator, in value, TComparer.GetHash(ref allocator, in value) & LOWER31_BIT_MASK, out _);

    public bool Remove(ref MemoryAllocator allocator, in T value)
    {
        if (count == 0)
            return false;
        int hash = TComparer.GetHash(ref allocator, in value) & LOWER31_BIT_MASK;
        int index = Find(ref allocator, in value, hash, out int previous);
        if (index < 0)
            return false;

        ref var slot = ref slots[in allocator, index];
        if (previous < 0)
            buckets[in allocator, hash % buckets.Length] = slot.next + 1;
        else
            slots[in allocator, previous].next = slot.next;
        slot = new Slot { hashCode = -1, next = freeList };
        freeList = index;
        version++;
        if (--count == 0)
        {
            lastIndex = 0;
            freeList = -1;
        }
        return true;
    }

    public void Clear(ref MemoryAllocator allocator)
    {
        version++;
        if (lastIndex == 0)
            return;
        slots.Clear(ref allocator, 0, lastIndex);
        buckets.Clear(ref allocator);
        lastIndex = 0;
        count = 0;
        freeList = -1;
    }

    /// <summary>Advances to the next element. Returns false after the last one.</summary>
    public readonly bool Next(in MemoryAllocator allocator, ref int index)
    {
        while (++index < lastIndex)
            if (slots[in allocator, index].hashCode >= 0)
                return true;
        index = lastIndex;
        return false;
    }

    public void CopyFrom(ref MemoryAllocator allocator, in HashTable<T, TComparer> other)
    {
        TabardUtils.CopyExact(ref allocator, in other.buckets, ref buckets);
        TabardUtils.CopyExact(ref allocator, in other.slots, ref slots);
        count = other.count;
        lastIndex = other.lastIndex;
        freeList = other.freeList;
        version = other.version;
    }

    public void Dispose(ref MemoryAllocator allocator)
    {
        buckets.Dispose(ref allocator);
        slots.Dispose(ref allocator);
        this = default;
    }

    /// <summary>Enumerates by slot.</summary>
    public readonly Enumerator GetEnumerator(ref MemoryAllocator allocator) => new(this, ref allocator);

    readonly int Find(ref MemoryAllocator allocator, in T value, int hash, out int previous)
    {
        previous = -1;
        for (int i = buckets[in allocator, hash % buckets.Length] - 1; i >= 0; )
        {
            ref var slot = ref slots[in allocator, i];
            if (slot.hashCode == hash && TComparer.Equals(ref allocator, in slot.value, in value))
                return i;
            previous = i;
            i = slot.next;
        }
        return -1;
    }

    void Grow(ref MemoryAllocator allocator)
    {
        int size = HashHelpers.ExpandPrime(count);
        if (size <= count)
            throw new ArgumentException($"A set cannot hold more than {count} members.");
        slots.Resize(ref allocator, size);
        buckets.Dispose(ref allocator);
        buckets = new MemArrayAllocator<int>(ref allocator, size);
        for (int i = 0; i < lastIndex; i++)
        {
            ref var slot = ref slots[in allocator, i];
            if (slot.hashCode < 0)
                continue;
            ref int bucket = ref buckets[in allocator, slot.hashCode % size];
            slot.next = bucket - 1;
            bucket = i + 1;
        }
    }

    public ref struct Enumerator(HashTable<T, TComparer> table, ref MemoryAllocator allocator)
    {
        readonly ref MemoryAllocator allocator = ref allocator;
        readonly HashTable<T, TComparer> table = table;
        int index = -1;

        public readonly ref readonly T Current => ref table.slots[in allocator, index].value;

        public bool MoveNext() => table.Next(in allocator, ref index);

        public readonly Enumerator GetEnumerator() => this;
    }
}
