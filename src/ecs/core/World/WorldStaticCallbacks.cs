namespace Loam.ECS;

public delegate void EntityDestroyCallback(State state, in Entity entity, bool cleanUpHierarchy);
public delegate void EntityCopyCallback(World world, in Entity from, in Entity to, bool copyHierarchy);

/// <summary>
/// Hooks through which add-ons follow every world. Handlers run in the order of registration, which
/// <see cref="AddOns"/> fixes, since it is part of the simulation's behaviour.
/// </summary>
public static class WorldStaticCallbacks
{
    /// <summary>Last step of a new world's set-up.</summary>
    public static event Action<World>? onInit;

    /// <summary>The world goes; its states have been released before.</summary>
    public static event Action<World>? onDispose;

    /// <summary>Just before the loaded battle is saved as the state to which it can always go back.</summary>
    public static event Action<State>? onInitResetState;

    /// <summary>The entity still has its components.</summary>
    public static event EntityDestroyCallback? onEntityDestroy;

    /// <summary>After the components were copied.</summary>
    public static event EntityCopyCallback? onEntityCopyFrom;
    public static event Action<World, WorldCallbackStep>? onWorldStep;

    /// <summary><see cref="ComponentLifetime.NotifyAllSystems"/> at the start, <see cref="ComponentLifetime.NotifyAllSystemsBelow"/> at the end of
    /// each tick.</summary>
    public static event Action<World, ComponentLifetime, float>? onWorldLifetimeStep;

    /// <summary>With the parent's entity id.</summary>
    public static event Action<Entity, object, int>? onViewCreated;
    public static event Action<Entity, object>? onViewDestroy;

    /// <summary>Replaces an entity's own version, for views that also follow its parents.</summary>
    public static Func<Entity, uint>? entityGetVersion { get; set; }

    public static uint GetEntityVersion(in Entity entity) => entityGetVersion?.Invoke(entity) ?? entity.GetVersion();

    public static void RaiseViewCreated(in Entity entity, object view, int parentId) => onViewCreated?.Invoke(entity, view, parentId);

    public static void RaiseViewDestroy(in Entity entity, object view) => onViewDestroy?.Invoke(entity, view);

    internal static void RaiseInit(World world) => onInit?.Invoke(world);

    internal static void RaiseDispose(World world) => onDispose?.Invoke(world);

    internal static void RaiseInitResetState(State state) => onInitResetState?.Invoke(state);

    internal static void RaiseEntityDestroy(State state, in Entity entity, bool cleanUpHierarchy) => onEntityDestroy?.Invoke(state, entity, cleanUpHierarchy);

    internal static void RaiseEntityCopyFrom(World world, in Entity from, in Entity to, bool copyHierarchy) =>
        onEntityCopyFrom?.Invoke(world, from, to, copyHierarchy);

    internal static void RaiseWorldStep(World world, WorldCallbackStep step) => onWorldStep?.Invoke(world, step);

    internal static void RaiseLifetimeStep(World world, ComponentLifetime step, float deltaTime) => onWorldLifetimeStep?.Invoke(world, step, deltaTime);
}
