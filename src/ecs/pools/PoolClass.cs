namespace Loam.ECS;

/// <summary>Pools any class with a parameterless constructor. Reset objects in <see cref="IPoolableRecycle.OnRecycle"/>.</summary>
public static class PoolClass<T>
    where T : class, new()
{
    static readonly Func<int, T> constructor = static _ => new T();

    public static T Spawn() => Pools.current.PoolSpawn(0, constructor, null);

    public static void Recycle(ref T? instance) => Pools.current.PoolRecycle(ref instance);

    public static void Recycle(T? instance) => Pools.current.PoolRecycle(ref instance);
}

public static class PoolStates<T>
    where T : class, new()
{
    public static T Spawn() => PoolClass<T>.Spawn();

    public static void Recycle(ref T? state) => PoolClass<T>.Recycle(ref state);

    public static void Recycle(T? state) => PoolClass<T>.Recycle(state);
}

public static class PoolSystems
{
    public static T Spawn<T>()
        where T : class, new() => PoolClass<T>.Spawn();

    public static void Recycle<T>(ref T? system)
        where T : class => Pools.current.PoolRecycle(ref system);

    public static void Recycle<T>(T? system)
        where T : class => Pools.current.PoolRecycle(ref system);
}

public static class PoolModules
{
    public static T Spawn<T>()
        where T : class, new() => PoolClass<T>.Spawn();

    public static void Recycle<T>(ref T? module)
        where T : class => Pools.current.PoolRecycle(ref module);

    public static void Recycle<T>(T? module)
        where T : class => Pools.current.PoolRecycle(ref module);
}
