using Loam.ECS.Collections;

namespace Loam.ECS;

// Pooled collections are empty but keep their capacity. The requested capacity only applies to new ones.

public static class PoolList<T>
{
    static readonly Func<int, List<T>> constructor = static capacity => new List<T>(capacity);
    static readonly Action<List<T>> destructor = static list => list.Clear();

    public static List<T> Spawn(int capacity = 8) => Pools.current.PoolSpawn(capacity, constructor, destructor);

    public static void Recycle(ref List<T>? list) => Pools.current.PoolRecycle(ref list);

    public static void Recycle(List<T>? list) => Pools.current.PoolRecycle(ref list);
}

public static class PoolListCopyable<T>
{
    static readonly Func<int, ListCopyable<T>> constructor = static capacity => new ListCopyable<T>(capacity);
    static readonly Action<ListCopyable<T>> destructor = static list => list.Clear();

    public static ListCopyable<T> Spawn(int capacity = ListCopyable<T>.DefaultCapacity) => Pools.current.PoolSpawn(capacity, constructor, destructor);

    public static void Recycle(ref ListCopyable<T>? list) => Pools.current.PoolRecycle(ref list);

    public static void Recycle(ListCopyable<T>? list) => Pools.current.PoolRecycle(ref list);
}

public static class PoolHashSet<T>
{
    static readonly Func<int, HashSet<T>> constructor = static capacity => new HashSet<T>(capacity);
    static readonly Action<HashSet<T>> destructor = static set => set.Clear();

    public static HashSet<T> Spawn(int capacity = 8) => Pools.current.PoolSpawn(capacity, constructor, destructor);

    public static void Recycle(ref HashSet<T>? set) => Pools.current.PoolRecycle(ref set);

    public static void Recycle(HashSet<T>? set) => Pools.current.PoolRecycle(ref set);
}

public static class PoolQueue<T>
{
    static readonly Func<int, Queue<T>> constructor = static capacity => new Queue<T>(capacity);
    static readonly Action<Queue<T>> destructor = static queue => queue.Clear();

    public static Queue<T> Spawn(int capacity = 8) => Pools.current.PoolSpawn(capacity, constructor, destructor);

    public static void Recycle(ref Queue<T>? queue) => Pools.current.PoolRecycle(ref queue);

    public static void Recycle(Queue<T>? queue) => Pools.current.PoolRecycle(ref queue);
}

public static class PoolDictionary<TKey, TValue>
    where TKey : notnull
{
    static readonly Func<(int capacity, IEqualityComparer<TKey>? comparer), Dictionary<TKey, TValue>> constructor = static data => new Dictionary<TKey, TValue>(
        data.capacity,
        data.comparer
    );
    static readonly Action<Dictionary<TKey, TValue>> destructor = static dictionary => dictionary.Clear();

    /// <param name="customComparer">Only used for a new dictionary. Always pass the same one for the same types, or none.</param>
    public static Dictionary<TKey, TValue> Spawn(int capacity = 8, IEqualityComparer<TKey>? customComparer = null) =>
        Pools.current.PoolSpawn((capacity, customComparer), constructor, destructor);

    public static void Recycle(ref Dictionary<TKey, TValue>? dictionary) => Pools.current.PoolRecycle(ref dictionary);

    public static void Recycle(Dictionary<TKey, TValue>? dictionary) => Pools.current.PoolRecycle(ref dictionary);
}

public static class PoolDictionaryCopyable<TKey, TValue>
    where TKey : notnull
{
    static readonly Func<(int capacity, IEqualityComparer<TKey>? comparer), DictionaryCopyable<TKey, TValue>> constructor =
        static data => new DictionaryCopyable<TKey, TValue>(data.capacity, data.comparer);
    static readonly Action<DictionaryCopyable<TKey, TValue>> destructor = static dictionary => dictionary.Clear();

    public static DictionaryCopyable<TKey, TValue> Spawn(int capacity = 8, IEqualityComparer<TKey>? customComparer = null) =>
        Pools.current.PoolSpawn((capacity, customComparer), constructor, destructor);

    public static void Recycle(ref DictionaryCopyable<TKey, TValue>? dictionary) => Pools.current.PoolRecycle(ref dictionary);
}

public static class PoolSortedList<TKey, TValue>
    where TKey : notnull
{
    static readonly Func<int, Collections.SortedList<TKey, TValue>> constructor = static capacity => new Collections.SortedList<TKey, TValue>(capacity);
    static readonly Action<Collections.SortedList<TKey, TValue>> destructor = static list => list.Clear();

    public static Collections.SortedList<TKey, TValue> Spawn(int capacity = 8) => Pools.current.PoolSpawn(capacity, constructor, destructor);

    public static void Recycle(ref Collections.SortedList<TKey, TValue>? list) => Pools.current.PoolRecycle(ref list);

    public static void Recycle(Collections.SortedList<TKey, TValue>? list) => Pools.current.PoolRecycle(ref list);
}
