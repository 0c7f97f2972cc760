namespace Loam.ECS;

/// <summary>Per-world data beside the simulated state: never copied, never rolled back.</summary>
public sealed class NoState
{
    readonly List<OneShotValues> oneShots = [];

    public MemoryAllocator allocator;
    public PluginsStorage pluginsStorage;

    internal NoState()
    {
        allocator.Initialize(1024 * 1024);
        pluginsStorage.Initialize(ref allocator);
    }

    ~NoState() => allocator.Dispose();

    internal void Dispose()
    {
        pluginsStorage = default;
        oneShots.Clear();
        allocator.Dispose();
    }

    internal OneShotValues<T> Of<T>() where T : struct
    {
        foreach (var values in oneShots)
            if (values is OneShotValues<T> found)
                return found;
        var added = new OneShotValues<T>();
        oneShots.Add(added);
        return added;
    }

    internal void RemoveAll(int entityId)
    {
        foreach (var values in oneShots)
            values.Remove(entityId);
    }

    internal void Follow(World world)
    {
        foreach (var values in oneShots)
            values.Follow(world);
    }

    internal void EndTick(World world)
    {
        foreach (var values in oneShots)
            values.RemoveEach(world);
    }
}
