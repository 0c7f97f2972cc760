using Hollin;

namespace Loam.ECS;

/// <summary>
/// A part of the game with its systems and settings. Worlds get a copy of the authored feature. Besides its settings it may
/// hold what lives as long as the world, but nothing that a tick changes.
/// </summary>
public abstract class FeatureBase : ConfigAsset
{
    public World world { get; internal set; } = null!;

    public SystemGroup? systemGroup { get; private set; }

    /// <summary>Adds systems and modules. Their order is the order in which they run, and part of the game's rules.</summary>
    protected abstract void OnConstruct();

    /// <summary>Releases what the feature holds.</summary>
    protected virtual void OnDeconstruct() { }

    /// <summary>Runs when all features of the world have been constructed.</summary>
    protected virtual void OnConstructLate() { }

    /// <summary>Adds clauses to every filter that this feature and its systems make while they are constructed.</summary>
    protected virtual void InjectFilter(ref FilterBuilder builder) { }

    /// <summary>False when the feature has such a system already or the system declines.</summary>
    protected bool AddSystem<TSystem>()
        where TSystem : class, ISystemBase, new() => (systemGroup ?? throw new SystemGroupRegistryException()).AddSystem<TSystem>();

    /// <summary>False when the world has such a module already or the module declines.</summary>
    protected bool AddModule<TModule>()
        where TModule : class, IModuleBase, new() => !world.HasModule<TModule>() && world.AddModule<TModule>();

    internal void DoConstruct()
    {
        systemGroup = new SystemGroup(world, GetType().Name);
        WithInjection(OnConstruct);
    }

    internal void DoConstructLate() =>
        WithInjection(() =>
        {
            OnConstructLate();
            foreach (var system in systemGroup!.runtimeSystem.allSystems)
                (system as ISystemConstructLate)?.OnConstructLate();
        });

    internal void DoDeconstruct()
    {
        systemGroup = null;
        OnDeconstruct();
        world = null!;
    }

    void WithInjection(Action construct)
    {
        InjectDelegate inject = InjectFilter;
        Filter.RegisterInject(inject);
        try
        {
            construct();
        }
        finally
        {
            Filter.UnregisterInject(inject);
        }
    }
}

/// <inheritdoc/>
public abstract class Feature : FeatureBase;
