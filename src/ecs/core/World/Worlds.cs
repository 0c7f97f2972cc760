using System.Diagnostics.CodeAnalysis;

namespace Loam.ECS;

/// <summary>All worlds of the process, and the one that code without a world of its own means. Main thread only.</summary>
public static class Worlds
{
    internal static World? active;

    /// <summary>The world that last updated or was built, or none.</summary>
    [AllowNull]
    public static World currentWorld
    {
        get => active!;
        internal set => active = value;
    }

    /// <inheritdoc cref="currentWorld"/>
    public static World current => active!;

    public static List<World> registeredWorlds { get; } = [];

    /// <summary>A world is being taken down.</summary>
    public static bool isInDeInitialization { get; internal set; }

    internal static void Register(World world)
    {
        if (registeredWorlds.Count == 0)
            StaticAllocatorInitializer.Init();
        registeredWorlds.Add(world);
    }

    internal static void UnRegister(World world)
    {
        registeredWorlds.Remove(world);
        if (active == world)
            active = null;
        if (registeredWorlds.Count > 0)
            return;
        StaticAllocatorInitializer.Dispose();
        ArrayPools.Clear();
    }
}
