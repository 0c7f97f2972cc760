namespace Loam.ECS;

/// <summary>Data of a world that isn't part of the simulated state: it is never copied or rolled back.</summary>
public sealed class NoState
{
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
        allocator.Dispose();
    }
}
