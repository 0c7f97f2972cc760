namespace Loam.ECS;

/// <summary>
/// Base class for views that are scene objects. Order of the hooks: <see cref="OnInitialize"/>, <see cref="ApplyState"/> when the entity has changed and
/// <see cref="OnUpdate"/> in each frame, <see cref="OnDisconnect"/> when the entity no longer has the view, and <see cref="OnDeInitialize"/> after the
/// final animation. The object can then be reused for another entity.
/// </summary>
public abstract class ScenescriptView : ScenescriptViewBase, IView
{
    public uint entityVersion { get; set; }
    public ViewInfo info { get; private set; }

    public Entity entity => info.entity;
    public ViewId tessformSourceId => info.tessformSourceId;
    public Tick creationTick => info.creationTick;

    public virtual uint customViewId => useCache ? defaultParameters.cacheCustomViewId : 0;
    public virtual bool useCache => defaultParameters.useCache;

    /// <summary>How many seconds the object is reserved for its entity, which can return after a rollback.</summary>
    public virtual float cacheTimeout =>
        defaultParameters.useCacheTimeout ? defaultParameters.cacheTimeout : world.GetTimeFromTick(world.statesHistoryModule?.GetCacheSize() ?? Tick.Zero);

    /// <summary>How many seconds the view stays after its entity was removed.</summary>
    public virtual float despawnDelay => defaultParameters.useDespawnTime ? defaultParameters.despawnTime : 0f;

    /// <summary>The real time from which the object can be reused for any entity.</summary>
    internal double respawnTime { get; set; }

    public void Setup(World world, in ViewInfo info)
    {
        this.world = world;
        this.info = info;
    }

    public void DoInitialize()
    {
        InitializeTransform();
        OnInitialize();
    }

    public void DoDeInitialize() => OnDeInitialize();

    public virtual void DoDestroy() => OnDisconnect();

    public void DoUpdate(float deltaTime)
    {
        // The position comes first, or a new view would be drawn at its object's old position for one frame.
        if (transform.isValid)
            transform.Update(deltaTime);
        OnUpdate(deltaTime);
    }

    /// <summary>Updates the view to the entity's components.</summary>
    /// <inheritdoc cref="IView.ApplyState"/>
    public virtual void ApplyState(float deltaTime, bool immediately) { }

    protected virtual void OnInitialize() { }

    protected virtual void OnDeInitialize() { }

    protected virtual void OnDisconnect() { }

    /// <summary>Called in each frame while the entity is alive and has the view. The object's position is already updated.</summary>
    protected new virtual void OnUpdate(float deltaTime) { }

    public override string ToString() => $"Entity: {entity}\nTessform Source Id: {tessformSourceId}\nCreation Tick: {creationTick}\n{particleSystemSimulation}";
}
