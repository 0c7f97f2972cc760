using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Hollin;

namespace Loam.ECS;

/// <summary>Pools for other threads than the main one. Call it directly; it can't replace the main implementation.</summary>
public sealed class PoolImplementationThread : IPoolImplementation
{
    sealed class Pool<T>(Action<T>? destructor) : IThreadPool
        where T : class
    {
        readonly ConcurrentStack<T> cache = [];
        readonly ConcurrentDictionary<object, bool> contains = new(ReferenceEqualityComparer.Instance);

        public T? TrySpawn()
        {
            if (!cache.TryPop(out var instance))
                return null;
            contains.TryRemove(instance, out _);
            return instance;
        }

        public void Recycle(object instance)
        {
            if (!contains.TryAdd(instance, true))
            {
                Log.Error($"You are trying to push instance {instance} that already in pool!");
                return;
            }
            var item = (T)instance;
            destructor?.Invoke(item);
            PoolInternalBase.CallOnDespawn(item);
            cache.Push(item);
        }
    }

    interface IThreadPool
    {
        void Recycle(object instance);
    }

    readonly ConcurrentDictionary<Type, IThreadPool> pools = [];

    public T PoolSpawn<T, TState>(TState state, Func<TState, T> constructor, Action<T>? destructor)
        where T : class
    {
        if (!pools.TryGetValue(typeof(T), out var pool))
            pool = pools.GetOrAdd(typeof(T), new Pool<T>(destructor));
        var instance = Unsafe.As<Pool<T>>(pool).TrySpawn() ?? constructor(state);
        PoolInternalBase.CallOnSpawn(instance);
        return instance;
    }

    public void PoolRecycle<T>(ref T? obj)
        where T : class
    {
        if (obj == null)
            return;
        var instance = obj;
        obj = null;
        if (pools.TryGetValue(typeof(T), out var pool) || pools.TryGetValue(instance.GetType(), out pool))
            pool.Recycle(instance);
        else
            PoolInternalBase.CallOnDespawn(instance);
    }

    public void Clear() => pools.Clear();
}
