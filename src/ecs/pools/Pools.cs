namespace Loam.ECS;

/// <summary>The pools behind all <c>Pool…</c> classes. Main thread only.</summary>
public static class Pools
{
    /// <summary>False disables pooling: each object is new, and returned ones are dropped.</summary>
    public static bool isActive { get; set; } = true;

    public static IPoolImplementation current { get; set; } = new PoolImplementation(isNull: false);
}

public interface IPoolImplementation
{
    /// <param name="state">Passed to the constructor if the pool is empty.</param>
    /// <param name="destructor">Resets an object each time it is returned.</param>
    T PoolSpawn<T, TState>(TState state, Func<TState, T> constructor, Action<T>? destructor)
        where T : class;

    /// <summary>Returns an object to the pool and clears the caller's variable.</summary>
    void PoolRecycle<T>(ref T? obj)
        where T : class;

    /// <summary>Clears all pools permanently.</summary>
    void Clear();
}

/// <summary>Called each time the object is taken from a pool, including the first time.</summary>
public interface IPoolableSpawn
{
    void OnSpawn();
}

/// <summary>Called each time the object is returned.</summary>
public interface IPoolableRecycle
{
    void OnRecycle();
}
