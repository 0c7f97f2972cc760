using Hollin;

namespace Loam.ECS;

public enum GlobalEventType : byte
{
    /// <summary>Runs at the end of the tick, rolls back with the state and may change it.</summary>
    Logic = 0,

    /// <summary>Runs at the end of the frame, for sounds and screens.</summary>
    Visual = 1,
}

public delegate void GlobalEventDelegate(in Entity entity);

/// <summary>
/// Something that the simulation tells the rest of the game about an entity. Raising it only queues it; subscribers
/// are called at the end of the tick or of the frame, once for each entity. Main thread only.
/// </summary>
public class GlobalEvent : ConfigAsset
{
    static readonly Dictionary<uint, GlobalEvent> staticEvents = [];

    /// <summary>The same for all copies of the event. Left out, it follows from the name; an event without either is never raised.</summary>
    public uint id
    {
        get => field != 0 || name.Length == 0 ? field : field = MathUtils.GetHash(name);
        set;
    }

    /// <summary>Writes each raise into the log.</summary>
    public bool debugMode;

    /// <summary>False for sounds and screen effects: they are left out while ticks are simulated again after a rollback.</summary>
    public bool callOnRollback = true;

    /// <summary>Events that are raised, and cancelled, before this one.</summary>
    public GlobalEvent[] callOthers = [];

    GlobalEventDelegate? events;

    /// <summary>The event that holds the subscribers for this id, or null.</summary>
    public static GlobalEvent? GetEventById(uint id) => staticEvents.GetValueOrDefault(id);

    /// <summary>Several copies of an event act as one: the first that is alive.</summary>
    public static GlobalEvent GetInstance(GlobalEvent globalEvent)
    {
        if (globalEvent.id == 0)
            return globalEvent;
        if (staticEvents.TryGetValue(globalEvent.id, out var known) && (known.IsAlive() || known == globalEvent))
            return known;
        // Those who subscribed through a copy that has been freed since still want to hear the event.
        globalEvent.events += known?.events;
        staticEvents[globalEvent.id] = globalEvent;
        return globalEvent;
    }

    /// <summary>Drops all subscribers of all events.</summary>
    public static void ResetCache()
    {
        foreach (var known in staticEvents.Values)
            known.events = null;
        staticEvents.Clear();
    }

    /// <summary>Tells the screens, about no entity in particular.</summary>
    public void Execute() => Execute(Entity.Empty);

    public virtual void Execute(in Entity entity, GlobalEventType globalEventType = GlobalEventType.Visual)
    {
        var world = Worlds.current;
        if (globalEventType == GlobalEventType.Visual && !callOnRollback && world.HasResetState() && world.IsReverting())
            return;
        var instance = GetInstance(this);
        if (instance.debugMode)
            Log.Info($"[GlobalEvent] Execute called on {instance.name} (#{instance.id}) with entity {entity}");
        foreach (var other in instance.callOthers)
            other.Execute(entity, globalEventType);
        world.RegisterGlobalEvent(instance, entity, globalEventType);
    }

    public bool Cancel() => Cancel(Entity.Empty);

    /// <summary>True when the event was waiting for this entity.</summary>
    public virtual bool Cancel(in Entity entity, GlobalEventType globalEventType = GlobalEventType.Visual)
    {
        var instance = GetInstance(this);
        foreach (var other in instance.callOthers)
            other.Cancel(entity, globalEventType);
        return Worlds.current.CancelGlobalEvent(instance, entity, globalEventType);
    }

    /// <summary>A callback that is subscribed twice is called twice.</summary>
    public virtual void Subscribe(GlobalEventDelegate callback) => GetInstance(this).events += callback;

    public virtual void Unsubscribe(GlobalEventDelegate callback) => GetInstance(this).events -= callback;

    /// <summary>Calls the subscribers now. If one fails, that is logged, and the others are still called.</summary>
    public virtual void Run(in Entity entity)
    {
        if (GetInstance(this).events is not { } subscribers)
            return;
        foreach (var subscriber in Delegate.EnumerateInvocationList(subscribers))
        {
            try
            {
                subscriber(entity);
            }
            catch (Exception e)
            {
                Log.Exception(e, this);
            }
        }
    }
}
