using Hollin;

namespace Loam.ECS;

/// <summary>
/// Brings entities and what shows them together: once in each frame, after its ticks, views are made and removed as the
/// state asks for them, and those whose entity has changed follow it. Main thread only.
/// </summary>
public sealed partial class ViewsModule : IViewModule, IUpdatePost, IEntityViews
{
    const int firstCapacity = 1000;

    IView?[] list = new IView?[firstCapacity];
    bool isRequestsDirty;

    /// <summary>Views came or went since the providers were updated last.</summary>
    bool hasChanged;
    bool forceUpdateState;
    bool updateImmediately;
    Tick previousTick;
    int seenStateVersion;

    public World world { get; set; } = null!;

    /// <summary>
    /// This frame shows a moment that did not follow from the last one: a replay rests, or its viewer has gone elsewhere in it.
    /// Nothing happens in it, and what fades is at its end.
    /// </summary>
    public bool isTimeStill { get; private set; }

    public IView? GetViewByEntity(in Entity entity) => (uint)entity.id < (uint)list.Length ? list[entity.id] : null;

    public bool IsRenderingNow(in ViewInfo info) => GetViewByEntity(info.entity) is { } view && view.info.Equals(info);

    /// <summary>Looks again at what every entity wants to be shown as.</summary>
    public void SetRequestsAsDirty() => isRequestsDirty = true;

    /// <summary>Makes every view follow its entity in the next frame, changed or not.</summary>
    public void SetUpdateStateAsDirty() => forceUpdateState = true;

    /// <summary>Call it after moving time back: views follow from here on, and jump once.</summary>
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
            // Time went back: what happened again may have left other entities, or the same ones with other values.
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
                // The others still want to be seen.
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
