namespace Loam.ECS.Collections.LowLevel;

public enum InsertionBehavior
{
    None = 0,
    ThrowOnExisting = 1,
    OverwriteExisting = 2,
}

/// <summary>
/// A dictionary in allocator memory. Its order of enumeration is the same on every machine. References to values are valid until an entry is added.
/// </summary>
public partial struct Dictionary<TKey, TValue>
    where TKey : struct
    where TValue : struct
{
    const int lower31Bits = 0x7FFFFFFF;

    public struct Entry
    {
        /// <summary>-1 for a free entry.</summary>
        public int hashCode;
        public int next;
        public TKey key;
        public TValue value;
    }

    public MemArrayAllocator<int> buckets;
    public MemArrayAllocator<Entry> entries;
    public int count;
    public int version;
    public int freeList;
    public int freeCount;

    public Dictionary(ref MemoryAllocator allocator, int capacity)
    {
        int size = HashHelpers.GetPrime(capacity);
        buckets = new MemArrayAllocator<int>(ref allocator, size);
        entries = new MemArrayAllocator<Entry>(ref allocator, size);
        freeList = -1;
    }

    public readonly int Count => count - freeCount;
    public readonly bool isCreated => buckets.isCreated;

    /// <summary>The value of an existing key.</summary>
    public readonly ref TValue this[in MemoryAllocator allocator, in TKey key]
    {
        get
        {
            int index = FindEntry(in allocator, in key);
            if (index < 0)
                throw new KeyNotFoundException($"{key} is not in the dictionary.");
            return ref entries[in allocator, index].value;
        }
    }

    /// <summary>The value of the key. A missing key is added with the default value.</summary>
    public ref TValue GetValue(ref MemoryAllocator allocator, in TKey key) => ref GetValue(ref allocator, in key, out _);

    /// <inheritdoc cref="GetValue(ref MemoryAllocator, in TKey)"/>
    public ref TValue GetValue(ref MemoryAllocator allocator, in TKey key, out bool exist)
    {
        int index = FindEntry(in allocator, in key);
        exist = index >= 0;
        if (!exist)
            index = Insert(ref allocator, in key, default);
        return ref entries[in allocator, index].value;
    }

    public bool TryInsert(ref MemoryAllocator allocator, in TKey key, in TValue value, InsertionBehavior behavior)
    {
        int index = FindEntry(in allocator, in key);
        if (index < 0)
        {
            Insert(ref allocator, in key, in value);
            return true;
        }
        if (behavior == InsertionBehavior.ThrowOnExisting)
            throw new InvalidOperationException($"{key} is in the dictionary already.");
        if (behavior == InsertionBehavior.None)
            return false;
        entries[in allocator, index].value = value;
        version++;
        return true;
    }

    /// <summary>Adds a new key.</summary>
    public void Add(ref MemoryAllocator allocator, in TKey key, in TValue value) =>
        TryInsert(ref allocator, in key, in value, InsertionBehavior.ThrowOnExisting);

    public readonly bool ContainsKey(in MemoryAllocator allocator, in TKey key) => FindEntry(in allocator, in key) >= 0;

    public readonly bool TryGetValue(in MemoryAllocator allocator, in TKey key, out TValue value)
    {
        int index = FindEntry(in allocator, in key);
        value = index < 0 ? default : entries[in allocator, index].value;
        return index >= 0;
    }

    public bool Remove(ref MemoryAllocator allocator, in TKey key) => Remove(ref allocator, in key, out _);

    public bool Remove(ref MemoryAllocator allocator, in TKey key, out TValue value)
    {
        value = default;
        int index = FindEntry(in allocator, in key);
        if (index < 0)
            return false;
        ref var entry = ref entries[in allocator, index];
        Unlink(in allocator, index, entry.hashCode, entry.next);
        value = entry.value;
        // Cleared, so that dictionaries with equal content have equal bytes.
        entry = new Entry { hashCode = -1, next = freeList };
        freeList = index;
        freeCount++;
        version++;
        return true;
    }

    public void Clear(ref MemoryAllocator allocator)
    {
        buckets.Clear(ref allocator);
        entries.Clear(ref allocator, 0, count);
        count = 0;
        freeList = -1;
        freeCount = 0;
        version++;
    }

    public readonly int FindEntry(in MemoryAllocator allocator, in TKey key)
    {
        if (Count == 0)
            return -1;
        int hash = Hash(in key);
        int links = 0;
        for (int i = buckets[in allocator, hash % buckets.Length] - 1; i >= 0; )
        {
            ref var entry = ref entries[in allocator, i];
            if (entry.hashCode == hash && EqualityComparer<TKey>.Default.Equals(entry.key, key))
                return i;
            i = entry.next;
            if (++links > entries.Length)
                throw new InvalidOperationException("The dictionary was changed by several threads at a time.");
        }
        return -1;
    }

    /// <summary>Copies the other dictionary.</summary>
    public void CopyFrom(ref MemoryAllocator allocator, in Dictionary<TKey, TValue> other)
    {
        TabardUtils.CopyExact(ref allocator, in other.buckets, ref buckets);
        TabardUtils.CopyExact(ref allocator, in other.entries, ref entries);
        count = other.count;
        version = other.version;
        freeList = other.freeList;
        freeCount = other.freeCount;
    }

    /// <summary>Takes ownership of the other dictionary's memory and frees its own.</summary>
    public void ReplaceWith(ref MemoryAllocator allocator, in Dictionary<TKey, TValue> other)
    {
        if (GetMemPtr() == other.GetMemPtr())
            return;
        var taken = other;
        Dispose(ref allocator);
        this = taken;
    }

    /// <summary>Identifies the table: two dictionaries with the same pointer share their memory.</summary>
    public readonly MemPtr GetMemPtr() => buckets.arrPtr;

    public void Dispose(ref MemoryAllocator allocator)
    {
        buckets.Dispose(ref allocator);
        entries.Dispose(ref allocator);
        this = default;
    }

    /// <summary>For <c>foreach</c>. No keys may be added during the loop.</summary>
    public readonly Enumerator GetEnumerator(ref MemoryAllocator allocator) => new(this, ref allocator);

    /// <summary>For <c>foreach</c> over a dictionary in the state of the current world.</summary>
    public readonly Enumerator GetEnumerator() => GetEnumerator(ref Worlds.current.currentState!.allocator);

    static int Hash(in TKey key) => EqualityComparer<TKey>.Default.GetHashCode(key) & lower31Bits;

    int Insert(ref MemoryAllocator allocator, in TKey key, in TValue value)
    {
        // Copied first: the value can be one of this dictionary, whose old memory may be reused when it grows.
        var entry = new Entry
        {
            hashCode = Hash(in key),
            key = key,
            value = value,
        };
        if (!isCreated)
            this = new Dictionary<TKey, TValue>(ref allocator, 0);
        int index = freeList;
        if (freeCount > 0)
        {
            freeList = entries[in allocator, index].next;
            freeCount--;
        }
        else
        {
            if (count == entries.Length)
                Grow(ref allocator);
            index = count++;
        }
        ref int bucket = ref buckets[in allocator, entry.hashCode % buckets.Length];
        entry.next = bucket - 1;
        entries[in allocator, index] = entry;
        bucket = index + 1;
        version++;
        return index;
    }

    readonly void Unlink(in MemoryAllocator allocator, int index, int hash, int next)
    {
        ref int bucket = ref buckets[in allocator, hash % buckets.Length];
        if (bucket == index + 1)
        {
            bucket = next + 1;
            return;
        }
        int previous = bucket - 1;
        while (entries[in allocator, previous].next != index)
            previous = entries[in allocator, previous].next;
        entries[in allocator, previous].next = next;
    }

    void Grow(ref MemoryAllocator allocator)
    {
        int size = HashHelpers.ExpandPrime(count);
        entries.Resize(ref allocator, size);
        buckets.Dispose(ref allocator);
        buckets = new MemArrayAllocator<int>(ref allocator, size);
        for (int i = 0; i < count; i++)
        {
            ref var entry = ref entries[in allocator, i];
            if (entry.hashCode < 0)
                continue;
            ref int bucket = ref buckets[in allocator, entry.hashCode % size];
            entry.next = bucket - 1;
            bucket = i + 1;
        }
    }

    public ref struct Enumerator(Dictionary<TKey, TValue> dictionary, ref MemoryAllocator allocator)
    {
        readonly ref MemoryAllocator allocator = ref allocator;
        readonly Dictionary<TKey, TValue> dictionary = dictionary;
        int index = -1;

        /// <summary>Only its <c>value</c> may be changed.</summary>
        public readonly ref Entry Current => ref dictionary.entries[in allocator, index];

        public bool MoveNext()
        {
            while (++index < dictionary.count)
                if (dictionary.entries[in allocator, index].hashCode >= 0)
                    return true;
            return false;
        }

        public readonly Enumerator GetEnumerator() => this;
    }
}
