using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;

namespace Loam.ECS;

public static class WorldUtilities
{
    /// <summary>Creates a world, makes it the current one and stores it in the variable. A previous world in it is released first.</summary>
    /// <param name="tickTime">In seconds.</param>
    /// <param name="forcedWorldId">0 for the next free id.</param>
    public static void CreateWorld([NotNull] ref World? world, float tickTime, int forcedWorldId = 0, uint seed = 1)
    {
        ReleaseWorld(ref world);
        world = new World(tickTime, forcedWorldId, seed);
        Worlds.Register(world);
        SetWorld(world);
    }

    /// <summary>
    /// Ends the world with its states, systems and modules, and clears the variable. If it is called during a step, the world ends right after the tick or
    /// visual pass.
    /// </summary>
    public static void ReleaseWorld(ref World? world)
    {
        var released = world;
        world = null;
        if (released is { isActive: true } && !released.TryPostponeEnd())
            End(released);
    }

    internal static void End(World world)
    {
        var current = Worlds.currentWorld;
        Worlds.isInDeInitialization = true;
        try
        {
            world.Release();
        }
        finally
        {
            Worlds.UnRegister(world);
            Worlds.isInDeInitialization = false;
            if (current != world)
                Worlds.currentWorld = current;
        }
    }

    public static void SetWorld(World world) => world.MakeCurrent();

    /// <summary>
    /// Registers the component type. Call it for all types in a fixed order before the first battle. The storage depends on the type: a struct without
    /// fields is a tag, one with references is stored in managed memory, and an <see cref="IComponentDisposable{T}"/> is cleaned up. The flags must match.
    /// </summary>
    /// <param name="isVersioned">Each value stores the tick of its last write.</param>
    public static void InitComponentTypeId<T>(
        bool isTag = false,
        bool isSimple = false,
        bool isBlittable = false,
        bool isDisposable = false,
        bool isVersioned = false,
        bool isOneShot = false
    )
        where T : struct, IComponentBase
    {
        var type = AllComponentTypes<T>.type;
        if (isTag && !type.isTag)
            throw new ArgumentException($"{typeof(T)} is registered as a tag but has fields.");
        if (isBlittable && RuntimeHelpers.IsReferenceOrContainsReferences<T>())
            throw new ArgumentException($"{typeof(T)} is registered as plain data but holds references.");
        if (isDisposable && !type.isDisposable)
            throw new ArgumentException($"{typeof(T)} is registered as disposable but isn't {nameof(IComponentDisposable<>)}.");
        if (isOneShot && !type.isOneShot)
            throw new ArgumentException($"{typeof(T)} is registered as one-shot but isn't {nameof(IComponentOneShot)}.");
        type.isVersioned |= isVersioned;
    }

    public static int GetAllComponentTypeId<T>()
        where T : struct, IComponentBase => AllComponentTypes<T>.typeId;

    /// <inheritdoc cref="ComponentType.isInHash"/>
    public static void SetAllComponentInHash<T>(bool state)
        where T : struct, IComponentBase => AllComponentTypes<T>.type.isInHash = state;
}
