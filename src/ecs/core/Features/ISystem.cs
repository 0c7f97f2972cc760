namespace Loam.ECS;

/// <summary>Marks what takes part in the passes of a world.</summary>
public interface IContext;

/// <summary>
/// A system. Derive from <see cref="SystemBase"/> to have its <c>world</c> at hand, or implement only what you need. It must
/// keep nothing that a tick changes: that belongs into components, or a rollback loses it.
/// </summary>
public interface ISystemBase : IContext
{
    World world
    {
        get => Worlds.current;
        set { }
    }

    /// <summary>Runs when the feature adds the system. Other features may not exist yet.</summary>
    void OnConstruct() { }

    /// <summary>Runs after the states were released: components can no longer be read.</summary>
    void OnDeconstruct() { }
}

public interface ISystem : ISystemBase;

/// <summary>A system that is called once for each entity of its filter.</summary>
public interface ISystemFilter : ISystem, IAdvanceTickBase
{
    /// <summary>Called once, after <see cref="ISystemBase.OnConstruct"/>.</summary>
    Filter CreateFilter();

    /// <param name="deltaTime">Length of a tick in seconds.</param>
    void AdvanceTick(in Entity entity, in float deltaTime);
}

/// <summary>Takes part in the main step of each tick, through one of the interfaces that derive from this.</summary>
public interface IAdvanceTickBase : IContext;

/// <summary>The main step of each tick.</summary>
public interface IAdvanceTick : IAdvanceTickBase
{
    void AdvanceTick(in float deltaTime);
}

/// <summary>Called in each tick before the main step of any system.</summary>
public interface IAdvanceTickPre : IContext
{
    void AdvanceTickPre(in float deltaTime);
}

/// <summary>Called in each tick after the main step of all systems.</summary>
public interface IAdvanceTickPost : IContext
{
    void AdvanceTickPost(in float deltaTime);
}

/// <summary>Takes part only in ticks that are multiples of <see cref="step"/>.</summary>
public interface IAdvanceTickStep : IContext
{
    Tick step { get; }
}

/// <summary>Called in each frame before its ticks. Only reads components.</summary>
public interface IUpdate : IContext
{
    void Update(in float deltaTime);
}

/// <summary>Called in each frame after every <see cref="IUpdate"/>, still before the ticks. Only reads components.</summary>
public interface IUpdateLate : IContext
{
    void UpdateLate(in float deltaTime);
}

/// <summary>Called in each frame after its ticks. Only reads components.</summary>
public interface IUpdatePost : IContext
{
    void UpdatePost(in float deltaTime);
}

/// <summary>Has something to load before the battle begins.</summary>
public interface ILoadableSystem : IContext
{
    /// <summary>Calls back when it is done, at once or in a later frame.</summary>
    void Load(Action onComplete);
}

/// <summary>Loads alone: those behind it wait for it.</summary>
public interface ILoadableSync;

public interface ISystemConstructLate
{
    /// <summary>Runs when all features and systems exist.</summary>
    void OnConstructLate();
}

public interface ISystemValidation : IContext
{
    /// <summary>False keeps the system out of the world.</summary>
    bool CanBeAdded();
}

/// <summary>A world-wide service. It takes part in the passes through the same interfaces as systems.</summary>
public interface IModuleBase
{
    World world { get; set; }
    void OnConstruct();
    void OnDeconstruct();
}

public interface IModuleValidation
{
    /// <inheritdoc cref="ISystemValidation.CanBeAdded"/>
    bool CanBeAdded();
}

public interface IFeatureValidation
{
    /// <inheritdoc cref="ISystemValidation.CanBeAdded"/>
    bool CanBeAdded();
}
