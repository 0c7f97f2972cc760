using Hollin;

namespace Loam.ECS;

/// <summary>Base class for views that aren't scene objects but plain, reusable objects. They have the same hooks as <see cref="ScenescriptView"/>.</summary>
public abstract class NoView : IView
{
    /// <summary>Index in the provider's list.</summary>
    internal int slot;

    public World world { get; private set; } = null!;
    public ViewInfo info { get; private set; }
    public uint entityVersion { get; set; }
    public Entity entity => info.entity;

    public void Setup(World world, in ViewInfo info)
    {
        this.world = world;
        this.info = info;
    }

    public void DoInitialize() => OnInitialize();

    public void DoDeInitialize() => OnDeInitialize();

    public void DoDestroy() => OnDisconnect();

    public void DoUpdate(float deltaTime) => OnUpdate(deltaTime);

    public virtual void SimulateParticles(float time, uint seed) { }

    public virtual void UpdateParticlesSimulation(float deltaTime) { }

    /// <inheritdoc cref="IView.ApplyState"/>
    public virtual void ApplyState(float deltaTime, bool immediately) { }

    /// <summary>Called in each frame for several views in parallel. It can read the simulation, but only write to this view.</summary>
    public virtual void ApplyStateJob(float deltaTime, bool immediately) { }

    protected virtual void OnInitialize() { }

    protected virtual void OnDeInitialize() { }

    protected virtual void OnDisconnect() { }

    protected virtual void OnUpdate(float deltaTime) { }
}

/// <summary>Creates plain views of one type.</summary>
public abstract class NoViewSource
{
    public abstract NoView Make();
}

/// <inheritdoc/>
public sealed class NoViewSource<T> : NoViewSource
    where T : NoView, new()
{
    public override NoView Make() => new T();
}

/// <summary>Reuses plain views and updates them in parallel.</summary>
public class NoViewProvider : ViewsProvider
{
    struct Job(List<NoView> views, float deltaTime) : IWeftJob
    {
        public readonly void Execute(int index) => views[index].ApplyStateJob(deltaTime, immediately: false);
    }

    const int batch = 16;

    readonly Dictionary<ViewId, Stack<NoView>> pools = [];

    /// <summary>The views that currently show an entity, unordered.</summary>
    protected readonly List<NoView> live = [];

    protected virtual bool disablesJobs => world.settings.viewsSettings.hollinNoViewProviderDisableJobs;

    public override IView Spawn(object source, ViewId sourceId, in Entity targetEntity)
    {
        if (!pools.TryGetValue(sourceId, out var pool))
            pools.Add(sourceId, pool = []);
        var view = pool.TryPop(out var pooled) ? pooled : ((NoViewSource)source).Make();
        view.slot = live.Count;
        live.Add(view);
        return view;
    }

    public override bool Destroy(IView instance, bool atOnce)
    {
        var view = (NoView)instance;
        var last = live[^1];
        live[view.slot] = last;
        last.slot = view.slot;
        live.RemoveAt(live.Count - 1);
        pools[view.info.tessformSourceId].Push(view);
        return true;
    }

    public override void Update(ReadOnlySpan<IView?> list, float deltaTime, bool hasChanged)
    {
        var job = new Job(live, deltaTime);
        if (world.settings.useJobsForViews && !disablesJobs)
            Weft.For(live.Count, batch, ref job);
        else
            for (int i = 0; i < live.Count; i++)
                job.Execute(i);
    }

    public override void OnDeconstruct()
    {
        live.Clear();
        pools.Clear();
    }
}
