namespace Loam.ECS;

/// <summary>
/// Base of all views that are scene objects. Order of the hooks: <see cref="OnInitialize"/>, <see cref="ApplyState"/> when
/// the entity has changed and <see cref="OnUpdate"/> in each frame, <see cref="OnDisconnect"/> when the entity no longer wants
/// the view, <see cref="OnDeInitialize"/> when it has played its end. The object then waits to serve another entity.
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

    /// <summary>Seconds for which the object waits for its entity to come back.</summary>
    public virtual float cacheTimeout =>
        defaultParameters.useCacheTimeout ? defaultParameters.cacheTimeout : world.GetTimeFromTick(world.statesHistoryModule?.GetCacheSize() ?? Tick.Zero);

    /// <summary>Seconds for which the view stays when its entity has gone.</summary>
    public virtual float despawnDelay => defaultParameters.useDespawnTime ? defaultParameters.despawnTime : 0f;

    /// <summary>Real time from which on the object may serve any entity.</summary>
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
        // First the place, or a new view is drawn for a frame where its object stood last.
        if (transform.isValid)
            transform.Update(deltaTime);
        OnUpdate(deltaTime);
    }

    /// <summary>Reads the entity's components and shows them.</summary>
    /// <inheritdoc cref="IView.ApplyState"/>
    public virtual void ApplyState(float deltaTime, bool immediately) { }

    protected virtual void OnInitialize() { }

    protected virtual void OnDeInitialize() { }

    protected virtual void OnDisconnect() { }

    /// <summary>Called in each frame while the entity lives and wants the view. The object stands in its place already.</summary>
    protected new virtual void OnUpdate(float deltaTime) { }

    public override string ToString() => $"Entity: {entity}\nTessform Source Id: {tessformSourceId}\nCreation Tick: {creationTick}\n{particleSystemSimulation}";
}
