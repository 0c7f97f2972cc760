using Hollin;

namespace Loam.ECS;

/// <summary>
/// A part of the game with its systems and settings. Each world gets a copy of the configured feature. Besides its settings, a feature can store data that
/// lives as long as the world, but nothing that a tick changes.
/// </summary>
public abstract class FeatureBase : ConfigAsset
{
    public World world { get; internal set; } = null!;

    public SystemGroup? systemGroup { get; private set; }

    /// <summary>Adds systems and modules. They run in this order, which is part of the game's rules.</summary>
    protected abstract void OnConstruct();

    /// <summary>Releases what the feature holds.</summary>
    protected virtual void OnDeconstruct() { }

    /// <summary>Runs when all features of the world have been constructed.</summary>
    protected virtual void OnConstructLate() { }

    /// <summary>Adds clauses to every filter that this feature and its systems create during their construction.</summary>
    protected virtual void InjectFilter(ref FilterBuilder builder) { }

    /// <summary>False if the feature already has such a system, or if the system can't be added.</summary>
    protected bool AddSystem<TSystem>()
        where TSystem : class, ISystemBase, new() => (systemGroup ?? throw new SystemGroupRegistryException()).AddSystem<TSystem>();

    /// <summary>False if the world already has such a module, or if the module can't be added.</summary>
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
