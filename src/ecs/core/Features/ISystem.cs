namespace Loam.ECS;

/// <summary>Something that takes part in the passes of a world.</summary>
public interface IContext;

/// <summary>
/// A system. Derive from <see cref="SystemBase"/> to get the <c>world</c>, or implement only the interfaces that you need. A system must not store
/// anything that a tick changes: use components, or a rollback loses it.
/// </summary>
public interface ISystemBase : IContext
{
    World world
    {
        get => Worlds.current;
        set { }
    }

    /// <summary>Called when the feature adds the system. Other features may not exist yet.</summary>
    void OnConstruct() { }

    /// <summary>Called after the states were released, so components can't be read any more.</summary>
    void OnDeconstruct() { }
}

public interface ISystem : ISystemBase;

/// <summary>A system that runs for each entity of its filter.</summary>
public interface ISystemFilter : ISystem, IAdvanceTickBase
{
    /// <summary>Called once, after <see cref="ISystemBase.OnConstruct"/>.</summary>
    Filter CreateFilter();

    /// <param name="deltaTime">Length of a tick in seconds.</param>
    void AdvanceTick(in Entity entity, in float deltaTime);
}

/// <summary>Takes part in the main step of each tick. Use one of the interfaces that derive from this one.</summary>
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

/// <summary>Only takes part in ticks that are multiples of <see cref="step"/>.</summary>
public interface IAdvanceTickStep : IContext
{
    Tick step { get; }
}

/// <summary>Called in each frame before its ticks. Must only read components.</summary>
public interface IUpdate : IContext
{
    void Update(in float deltaTime);
}

/// <summary>Called in each frame after every <see cref="IUpdate"/>, still before the ticks. Must only read components.</summary>
public interface IUpdateLate : IContext
{
    void UpdateLate(in float deltaTime);
}

/// <summary>Called in each frame after its ticks. Must only read components.</summary>
public interface IUpdatePost : IContext
{
    void UpdatePost(in float deltaTime);
}

/// <summary>A system that has to load something before the battle starts.</summary>
public interface ILoadableSystem : IContext
{
    /// <summary>Calls back when loading is finished, immediately or in a later frame.</summary>
    void Load(Action onComplete);
}

/// <summary>The system loads alone, and the following ones wait for it.</summary>
public interface ILoadableSync;

public interface ISystemConstructLate
{
    /// <summary>Called when all features and systems exist.</summary>
    void OnConstructLate();
}

public interface ISystemValidation : IContext
{
    /// <summary>False if the system shouldn't be added to the world.</summary>
    bool CanBeAdded();
}

/// <summary>A service for the whole world. It takes part in the passes through the same interfaces as systems.</summary>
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
