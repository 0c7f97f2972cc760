using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;

namespace Loam.ECS;

public static class WorldUtilities
{
    /// <summary>Fills the slot with a new world that becomes the current one; a world that was there is released first.</summary>
    /// <param name="tickTime">Seconds.</param>
    /// <param name="forcedWorldId">0 for the next free number.</param>
    public static void CreateWorld([NotNull] ref World? world, float tickTime, int forcedWorldId = 0, uint seed = 1)
    {
        ReleaseWorld(ref world);
        world = new World(tickTime, forcedWorldId, seed);
        Worlds.Register(world);
        SetWorld(world);
    }

    /// <summary>
    /// Takes the world down with its states, systems and modules, and empties the slot. A world that is asked from inside of
    /// a step ends right after the tick or the visual pass.
    /// </summary>
    public static void ReleaseWorld(ref World? world)
    {
        var released = world;
        world = null;
        if (released is { isActive: true } && !released.EndsLater())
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
    /// Gives the component type its number. Call it for all types in one fixed order before the first battle. Storage
    /// follows from the type itself: a struct without fields is a tag, one with references lies in managed memory, one
    /// that is <see cref="IComponentDisposable{T}"/> is cleaned up. The flags must agree with that.
    /// </summary>
    /// <param name="isVersioned">Each value remembers the tick of its last write.</param>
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
