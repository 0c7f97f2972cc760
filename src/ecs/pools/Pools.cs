namespace Loam.ECS;

/// <summary>The pools that every <c>Pool…</c> class serves from. Main thread only.</summary>
public static class Pools
{
    /// <summary>When false, every spawn makes a new object and every recycle drops it.</summary>
    public static bool isActive { get; set; } = true;

    public static IPoolImplementation current { get; set; } = new PoolImplementation(isNull: false);
}

public interface IPoolImplementation
{
    /// <param name="state">Handed to the constructor when no pooled object is left.</param>
    /// <param name="destructor">Cleans an object each time that it comes back.</param>
    T PoolSpawn<T, TState>(TState state, Func<TState, T> constructor, Action<T>? destructor)
        where T : class;

    /// <summary>Hands an object back; the caller's variable is empty afterwards.</summary>
    void PoolRecycle<T>(ref T? obj)
        where T : class;

    /// <summary>Empties all pools for good.</summary>
    void Clear();
}

/// <summary>Told each time that the object leaves a pool, the first time included.</summary>
public interface IPoolableSpawn
{
    void OnSpawn();
}

/// <summary>Told each time that the object is handed back.</summary>
public interface IPoolableRecycle
{
    void OnRecycle();
}
