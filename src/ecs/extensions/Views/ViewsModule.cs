using Hollin;

namespace Loam.ECS;

/// <summary>
/// Updates the views of entities once per frame, after its ticks. It creates and removes views as requested by the state, and updates those whose entity
/// has changed. Main thread only.
/// </summary>
public sealed partial class ViewsModule : IViewModule, IUpdatePost, IEntityViews
{
    const int initialCapacity = 1000;

    IView?[] list = new IView?[initialCapacity];
    bool isRequestsDirty;

    /// <summary>Views were added or removed since the last update of the providers.</summary>
    bool hasChanged;
    bool forceUpdateState;
    bool updateImmediately;
    Tick previousTick;
    int seenStateVersion;

    public World world { get; set; } = null!;

    /// <summary>
    /// The time of this frame doesn't continue that of the last one, because a replay is paused or has jumped. Events aren't shown, and fading effects are
    /// at their end.
    /// </summary>
    public bool isTimeStill { get; private set; }

    public IView? GetViewByEntity(in Entity entity) => (uint)entity.id < (uint)list.Length ? list[entity.id] : null;

    public bool IsRenderingNow(in ViewInfo info) => GetViewByEntity(info.entity) is { } view && view.info.Equals(info);

    /// <summary>Checks the requests of all entities again.</summary>
    public void SetRequestsAsDirty() => isRequestsDirty = true;

    /// <summary>Updates every view in the next frame, even if its entity hasn't changed.</summary>
    public void SetUpdateStateAsDirty() => forceUpdateState = true;

    /// <summary>Call it after going back in time. All views are updated once without transitions.</summary>
    public void ImmediatelyUpdateToTick(Tick tick)
    {
        previousTick = tick;
        updateImmediately = true;
    }

    void IModuleBase.OnConstruct() => world.entityViews = this;

    void IModuleBase.OnDeconstruct() { }

    void IEntityViews.OnWorldEnd()
    {
        RecycleAll();
        foreach (var provider in providers)
            provider.OnDeconstruct();
        ClearRegistry();
    }

    void IUpdatePost.UpdatePost(in float deltaTime)
    {
        if (world.settings.turnOffViews || world.currentState is not { } state)
            return;
        if (seenStateVersion != state.localVersion)
        {
            // After a rollback there can be other entities, or the same ones with other values.
            isRequestsDirty = true;
            forceUpdateState |= seenStateVersion != 0;
            seenStateVersion = state.localVersion;
        }
        if (previousTick > state.tick)
            return;
        previousTick = state.tick;
        isTimeStill = deltaTime <= 0f || updateImmediately;
        UpdateRequests();
        UpdateViews(deltaTime);
        foreach (var provider in providers)
            provider.Update(list, deltaTime, hasChanged);
        hasChanged = false;
    }

    void UpdateViews(float deltaTime)
    {
        for (int i = list.Length - 1; i >= 0; i--)
        {
            if (list[i] is not { } view || !view.entity.IsAlive())
                continue;
            try
            {
                UpdateView(view, deltaTime);
            }
            catch (Exception e)
            {
                // The other views must still be updated.
                Log.Exception(e, view);
            }
        }
        forceUpdateState = false;
        updateImmediately = false;
    }

    void UpdateView(IView view, float deltaTime)
    {
        uint version = WorldStaticCallbacks.GetEntityVersion(view.entity);
        if (forceUpdateState || version != view.entityVersion)
        {
            view.entityVersion = version;
            view.ApplyState(deltaTime, updateImmediately);
        }
        view.DoUpdate(deltaTime);
        view.UpdateParticlesSimulation(deltaTime);
    }
}
