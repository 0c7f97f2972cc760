namespace Loam.ECS;

/// <summary>Per-world data beside the simulated state: never copied, never rolled back.</summary>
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
