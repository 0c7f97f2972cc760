using System.Runtime.CompilerServices;

namespace Loam.ECS;

/// <summary>One pool for each type.</summary>
/// <param name="isNull">Disables pooling: each object is new.</param>
public sealed class PoolImplementation(bool isNull) : IPoolImplementation
{
    readonly Dictionary<Type, PoolInternalBase> pools = [];

    public T PoolSpawn<T, TState>(TState state, Func<TState, T> constructor, Action<T>? destructor)
        where T : class
    {
        if (isNull || !Pools.isActive)
        {
            var made = constructor(state);
            PoolInternalBase.CallOnSpawn(made);
            return made;
        }
        if (!pools.TryGetValue(typeof(T), out var pool))
            pools.Add(typeof(T), pool = new PoolInternal<T>(destructor));
        return Unsafe.As<PoolInternal<T>>(pool).Spawn(state, constructor);
    }

    public void PoolRecycle<T>(ref T? obj)
        where T : class
    {
        if (obj == null)
            return;
        var instance = obj;
        obj = null;
        // An object can be returned as one of its base classes.
        if (!isNull && Pools.isActive && (pools.TryGetValue(typeof(T), out var pool) || pools.TryGetValue(instance.GetType(), out pool)))
            pool.Recycle(instance);
        else
            PoolInternalBase.CallOnDespawn(instance);
    }

    public void Clear()
    {
        foreach (var pool in pools.Values)
            pool.OnClear();
        pools.Clear();
    }
}
