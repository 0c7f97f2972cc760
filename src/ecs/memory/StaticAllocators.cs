namespace Loam.ECS;

public enum AllocatorType
{
    Invalid = 0,
    Persistent = 1,
    Temp = 2,
}

/// <summary>Two allocators of the process for data that doesn't belong to a state. They exist as long as there is a world.</summary>
public static class StaticAllocators
{
    internal static MemoryAllocator persistent;
    internal static MemoryAllocator temp;

    public static ref MemoryAllocator GetAllocator(AllocatorType type)
    {
        if (type == AllocatorType.Persistent)
            return ref persistent;
        if (type == AllocatorType.Temp)
            return ref temp;
        throw new ArgumentException($"Allocator type {type} is unknown");
    }
}

public static class StaticAllocatorInitializer
{
    const uint persistentSize = 4 * 1024 * 1024;
    const uint tempSize = 256 * 1024;

    public static void Init()
    {
        if (!StaticAllocators.persistent.isValid)
            StaticAllocators.persistent = MemoryAllocator.Create(persistentSize);
        if (!StaticAllocators.temp.isValid)
            StaticAllocators.temp = MemoryAllocator.Create(tempSize);
    }

    public static void Dispose()
    {
        StaticAllocators.persistent.Dispose();
        StaticAllocators.temp.Dispose();
    }
}
