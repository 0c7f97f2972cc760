using System.Diagnostics.CodeAnalysis;

namespace Loam.ECS.Collections;

/// <summary>Pairs sorted by key. Reading a missing key returns the default value.</summary>
public sealed class SortedList<TKey, TValue>(int capacity = 0)
    where TKey : notnull
{
    const int initialCapacity = 4;

    TKey[] keys = capacity == 0 ? [] : new TKey[capacity];
    TValue[] values = capacity == 0 ? [] : new TValue[capacity];
    int size;

    public int Count => size;
    public ReadOnlySpan<TKey> Keys => keys.AsSpan(0, size);
    public ReadOnlySpan<TValue> Values => values.AsSpan(0, size);

    [MaybeNull]
    public TValue this[TKey key]
    {
        get => TryGetValue(key, out var value) ? value : default;
        set
        {
            int index = BinarySearchKey(key);
            if (index >= 0)
                values[index] = value!;
            else
                Insert(~index, key, value!);
        }
    }

    public void Add(TKey key, TValue value)
    {
        int index = BinarySearchKey(key);
        if (index >= 0)
            throw new ArgumentException("Adding duplicate", nameof(key));
        Insert(~index, key, value);
    }

    public TKey GetKey(int index) => keys[index];

    public TValue GetByIndex(int index) => values[index];

    public int IndexOfKey(TKey key) => Math.Max(-1, BinarySearchKey(key));

    public int IndexOfValue(TValue value) => Array.IndexOf(values, value, 0, size);

    public bool ContainsKey(TKey key) => BinarySearchKey(key) >= 0;

    public bool ContainsValue(TValue value) => IndexOfValue(value) >= 0;

    public bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value)
    {
        int index = BinarySearchKey(key);
        value = index >= 0 ? values[index] : default;
        return index >= 0;
    }

    public bool Remove(TKey key)
    {
        int index = BinarySearchKey(key);
        if (index < 0)
            return false;
        RemoveAt(index);
        return true;
    }

    public void RemoveAt(int index)
    {
        size--;
        Array.Copy(keys, index + 1, keys, index, size - index);
        Array.Copy(values, index + 1, values, index, size - index);
        keys[size] = default!;
        values[size] = default!;
    }

    public void Clear()
    {
        Array.Clear(keys, 0, size);
        Array.Clear(values, 0, size);
        size = 0;
    }

    int BinarySearchKey(TKey key) => Array.BinarySearch(keys, 0, size, key);

    void Insert(int index, TKey key, TValue value)
    {
        if (size == keys.Length)
        {
            int grown = Math.Max(initialCapacity, size * 2);
            Array.Resize(ref keys, grown);
            Array.Resize(ref values, grown);
        }
        Array.Copy(keys, index, keys, index + 1, size - index);
        Array.Copy(values, index, values, index + 1, size - index);
        keys[index] = key;
        values[index] = value;
        size++;
    }
}
