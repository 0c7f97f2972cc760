namespace Loam.ECS;

/// <summary>Countdowns of an entity in simulated seconds. They are removed at zero, or together with the entity.</summary>
public static class EntityTimers
{
    /// <summary>Starts or restarts the timer.</summary>
    public static void SetTimer(this in Entity entity, uint index, float seconds)
    {
        var state = Worlds.current.currentState!;
        StorageOf(state).Set(ref state.allocator, entity, index, seconds);
    }

    /// <summary>False if the timer has ended.</summary>
    public static bool TryReadTimer(this in Entity entity, uint index, out float secondsLeft)
    {
        var state = Worlds.current.currentState!;
        return StorageOf(state).TryRead(ref state.allocator, entity, index, out secondsLeft);
    }

    internal static void Initialize()
    {
        WorldStaticCallbacks.onInitResetState += static state => StorageOf(state);
        WorldStaticCallbacks.onEntityDestroy += static (State state, in Entity entity, bool _) => StorageOf(state).RemoveAll(ref state.allocator, entity);
        WorldStaticCallbacks.onWorldLifetimeStep += static (world, step, deltaTime) =>
        {
            if (step == ComponentLifetime.NotifyAllSystemsBelow)
                StorageOf(world.currentState!).Update(ref world.currentState!.allocator, deltaTime);
        };
    }

    static ref TimersStorage StorageOf(State state) => ref state.pluginsStorage.GetOrCreate<TimersStorage>(ref state.allocator);
}
