using System.Diagnostics.CodeAnalysis;

namespace Loam.ECS;

/// <summary>All worlds of the process, and the default one for code without a world of its own. Main thread only.</summary>
public static class Worlds
{
    internal static World? active;

    /// <summary>The world that was last updated or created, or null.</summary>
    [AllowNull]
    public static World currentWorld
    {
        get => active!;
        internal set => active = value;
    }

    /// <inheritdoc cref="currentWorld"/>
    public static World current => active!;

    public static List<World> registeredWorlds { get; } = [];

    /// <summary>Whether a world is ending.</summary>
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
