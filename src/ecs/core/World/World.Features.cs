using System.Runtime.CompilerServices;
using Hollin;

namespace Loam.ECS;

public sealed partial class World
{
    readonly Dictionary<Type, FeatureBase> features = [];
    readonly List<FeatureBase> featureOrder = [];

    /// <summary>Results of earlier searches. Cleared when a feature is added or removed.</summary>
    FeatureBase?[] foundFeatures = [];
    readonly List<IModuleBase> modules = [];
    readonly List<ModuleState> statesModules = [];
    readonly List<SystemGroup> systemGroups = [];

    SystemLoader loader = new([]);

    /// <summary>The error that stopped the loading. The battle can't start then.</summary>
    public Exception? loadingError => loader.error;

    /// <summary>From 0 to 1.</summary>
    public float loadingProgress => loader.progress;

    /// <summary>Stops the loading, because a system that loads over several frames has failed.</summary>
    public void FailLoading(Exception error) => loader.Fail(error);

    /// <summary>Called by the host in each frame.</summary>
    public bool IsLoaded()
    {
        loader.ReportDelay();
        return loader.isFinished;
    }

    public bool IsLoading() => loader.isRunning;

    /// <summary>False if the feature can't be added. A world has at most one feature of each class.</summary>
    public bool AddFeature(FeatureBase instance, bool doConstruct = true)
    {
        MakeCurrent();
        instance.world = this;
        if (instance is IFeatureValidation validation && !validation.CanBeAdded())
            return false;
        features.Add(instance.GetType(), instance);
        foundFeatures = [];
        featureOrder.Add(instance);
        if (doConstruct)
        {
            instance.DoConstruct();
            instance.DoConstructLate();
        }
        return true;
    }

    /// <summary>Removes the feature. Its systems run until the world ends.</summary>
    public void RemoveFeature(FeatureBase instance)
    {
        if (!isActive || !features.Remove(instance.GetType()))
            return;
        featureOrder.Remove(instance);
        foundFeatures = [];
        instance.DoDeconstruct();
    }

    /// <summary>Removes all features, the last one first.</summary>
    public void RemoveFeatures()
    {
        for (int i = featureOrder.Count - 1; i >= 0; i--)
            EndGuarded(featureOrder[i].DoDeconstruct);
        features.Clear();
        featureOrder.Clear();
        foundFeatures = [];
    }

    /// <summary>The feature of exactly this class, or else the first one that derives from it, or null.</summary>
    public TFeature? GetFeature<TFeature>()
        where TFeature : FeatureBase
    {
        // PERF: systems call this for each entity. It takes 1.4 ns instead of 6.6 with a dictionary.
        int key = FeatureKey<TFeature>.value;
        return key < foundFeatures.Length && foundFeatures[key] is { } found ? Unsafe.As<TFeature>(found) : FindFeature<TFeature>();
    }

    /// <inheritdoc cref="GetFeature{TFeature}()"/>
    public void GetFeature<TFeature>(out TFeature? feature)
        where TFeature : FeatureBase => feature = GetFeature<TFeature>();

    /// <summary>Replaces the list's content with all features of this type.</summary>
    public List<TFeature> GetFeatures<TFeature>(List<TFeature> output)
    {
        output.Clear();
        output.AddRange(featureOrder.OfType<TFeature>());
        return output;
    }

    /// <summary>False if the module can't be added.</summary>
    public bool AddModule<TModule>()
        where TModule : class, IModuleBase, new() => AddModule(new TModule());

    /// <inheritdoc cref="AddModule{TModule}"/>
    public bool AddModule(IModuleBase module)
    {
        MakeCurrent();
        module.world = this;
        if (module is IModuleValidation validation && !validation.CanBeAdded())
            return false;
        modules.Add(module);
        statesModules.Add(ModuleState.AllActive);
        module.OnConstruct();
        return true;
    }

    public TModule? GetModule<TModule>()
        where TModule : class => First<IModuleBase, TModule>(modules);

    public bool HasModule<TModule>()
        where TModule : class => GetModule<TModule>() != null;

    public void SetModuleState(IModuleBase module, ModuleState state) => statesModules[modules.IndexOf(module)] = state;

    /// <summary>Whether the module takes part in the current pass.</summary>
    public bool IsModuleActive(int index)
    {
        if (HasStep(WorldStep.LogicTick))
            return statesModules[index] != ModuleState.LogicInactive
                && (modules[index] is not IAdvanceTickStep { step: var every } || currentState!.tick % every == 0);
        return HasStep(WorldStep.VisualTick) && statesModules[index] != ModuleState.VisualInactive;
    }

    public TSystem? GetSystem<TSystem>()
        where TSystem : class
    {
        foreach (var group in systemGroups)
            if (group.GetSystem<TSystem>() is { } found)
                return found;
        return null;
    }

    /// <summary>Runs the loadable systems of all features in order. If one fails, the callback isn't called, see <see cref="loadingError"/>.</summary>
    public void Load(Action? onComplete = null)
    {
        loader.Cancel();
        loader = new SystemLoader([.. systemGroups.SelectMany(static group => group.runtimeSystem.systemLoadable)]);
        loader.Start(onComplete);
    }

    internal void AddSystemGroup(SystemGroup group) => systemGroups.Add(group);

    void DeconstructSystems()
    {
        loader.Cancel();
        RemoveFeatures();
        for (int i = systemGroups.Count - 1; i >= 0; i--)
            foreach (var system in systemGroups[i].runtimeSystem.allSystems)
                EndGuarded(system.OnDeconstruct);
        systemGroups.Clear();
        for (int i = modules.Count - 1; i >= 0; i--)
            EndGuarded(modules[i].OnDeconstruct);
        modules.Clear();
        statesModules.Clear();
    }

    TFeature? FindFeature<TFeature>()
        where TFeature : FeatureBase
    {
        var found = features.TryGetValue(typeof(TFeature), out var exact) ? (TFeature)exact : First<FeatureBase, TFeature>(featureOrder);
        int key = FeatureKey<TFeature>.value;
        if (key >= foundFeatures.Length)
            Array.Resize(ref foundFeatures, key + 16);
        foundFeatures[key] = found;
        return found;
    }

    /// <summary>If one of them fails, the others must still release their resources.</summary>
    static void EndGuarded(Action end)
    {
        try
        {
            end();
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    static TWanted? First<TItem, TWanted>(List<TItem> items)
        where TWanted : class
    {
        foreach (var item in items)
            if (item is TWanted found)
                return found;
        return null;
    }

    static class FeatureKey
    {
        public static int last;
    }

    static class FeatureKey<TFeature>
    {
        public static readonly int value = Interlocked.Increment(ref FeatureKey.last);
    }
}
