using Hollin;

namespace Loam.ECS;

/// <summary>The pool of a type. The last returned object is used first.</summary>
public abstract class PoolInternalBase
{
    public static int newAllocated { get; protected set; }
    public static int allocated { get; protected set; }
    public static int deallocated { get; protected set; }
    public static int used { get; protected set; }

    public int poolAllocated { get; protected set; }
    public int poolDeallocated { get; protected set; }
    public int poolNewAllocated { get; protected set; }
    public int poolUsed { get; protected set; }

    protected abstract int cached { get; }

    public abstract void Recycle(object instance);

    public abstract void OnClear();

    public override string ToString() =>
        $"Allocated: {poolAllocated}, Deallocated: {poolDeallocated}, Used: {poolUsed}, cached: {cached}, new: {poolNewAllocated}, approx bytes used: 0";

    internal static void CallOnSpawn(object instance)
    {
        if (instance is IPoolableSpawn spawned)
            spawned.OnSpawn();
    }

    internal static void CallOnDespawn(object instance)
    {
        if (instance is IPoolableRecycle recycled)
            recycled.OnRecycle();
    }
}

public sealed class PoolInternal<T>(Action<T>? destructor) : PoolInternalBase
    where T : class
{
    readonly Stack<T> cache = [];
    readonly HashSet<T> contains = new(ReferenceEqualityComparer.Instance);

    protected override int cached => cache.Count;

    public T Spawn<TState>(TState state, Func<TState, T> constructor)
    {
        if (cache.TryPop(out var instance))
        {
            contains.Remove(instance);
            poolUsed++;
            used++;
        }
        else
        {
            instance = constructor(state);
            poolNewAllocated++;
            newAllocated++;
        }
        CallOnSpawn(instance);
        poolAllocated++;
        allocated++;
        return instance;
    }

    public override void Recycle(object instance)
    {
        poolDeallocated++;
        deallocated++;
        var item = (T)instance;
        // Checked before the clean-up, which would release the object's resources a second time.
        if (contains.Contains(item))
        {
            Log.Error($"You are trying to push instance {item} that already in pool!");
            return;
        }
        destructor?.Invoke(item);
        CallOnDespawn(item);
        contains.Add(item);
        cache.Push(item);
    }

    public override void OnClear()
    {
        cache.Clear();
        contains.Clear();
    }
}
