namespace Loam.ECS.Collections.LowLevel;

/// <summary>A dictionary in allocator memory whose keys implement their own comparison.</summary>
public struct EquatableDictionary<TKey, TValue>
    where TKey : struct, IEquatable<TKey>
    where TValue : struct
{
    public Dictionary<TKey, TValue> table;

    public EquatableDictionary(ref MemoryAllocator allocator, int capacity)
    {
        table = new Dictionary<TKey, TValue>(ref allocator, capacity);
    }

    public readonly int Count => table.Count;
    public readonly bool isCreated => table.isCreated;
    public readonly ref TValue this[in MemoryAllocator allocator, in TKey key] => ref table[in allocator, in key];

    /// <inheritdoc cref="Dictionary{TKey, TValue}.GetValue(ref MemoryAllocator, in TKey)"/>
    public ref TValue GetValue(ref MemoryAllocator allocator, in TKey key) => ref table.GetValue(ref allocator, in key);

    /// <inheritdoc cref="Dictionary{TKey, TValue}.GetValue(ref MemoryAllocator, in TKey)"/>
    public ref TValue GetValue(ref MemoryAllocator allocator, in TKey key, out bool exist) => ref table.GetValue(ref allocator, in key, out exist);

    /// <summary>Returns the default value if the key is missing.</summary>
    public TValue GetValueAndRemove(ref MemoryAllocator allocator, in TKey key)
    {
        table.Remove(ref allocator, in key, out var value);
        return value;
    }

    public void Add(ref MemoryAllocator allocator, in TKey key, in TValue value) => table.Add(ref allocator, in key, in value);

    public readonly bool ContainsKey(in MemoryAllocator allocator, in TKey key) => table.ContainsKey(in allocator, in key);

    public readonly bool TryGetValue(in MemoryAllocator allocator, in TKey key, out TValue value) => table.TryGetValue(in allocator, in key, out value);

    public bool Remove(ref MemoryAllocator allocator, in TKey key, out TValue value) => table.Remove(ref allocator, in key, out value);

    public void CopyFrom(ref MemoryAllocator allocator, in EquatableDictionary<TKey, TValue> other) => table.CopyFrom(ref allocator, in other.table);

    public void Dispose(ref MemoryAllocator allocator) => table.Dispose(ref allocator);
}
