using Hollin;

namespace Loam.ECS;

/// <summary>Sets up a world from authored data. The game's own initializer derives from it and drives the world.</summary>
public abstract class InitializerBase : Scenescript
{
    static Action<World, bool>? initializeSceneCallback;

    /// <summary>What the battle consists of.</summary>
    public FeaturesListCategories featuresListCategories = new();

    /// <summary>How the world runs.</summary>
    public WorldSettings worldSettings = WorldSettings.Default;

    /// <summary>What tools may show.</summary>
    public WorldDebugSettings worldDebugSettings = WorldDebugSettings.Default;

    /// <summary>Called after the features of any world were set up, with the world and whether the late stage ran.</summary>
    public static void RegisterSceneCallback(Action<World, bool> callback) => initializeSceneCallback += callback;

    /// <summary>Gives the world its settings and features. It needs its modules and its state by then.</summary>
    protected void Initialize(World world, bool callLateInitialization)
    {
        world.settings = worldSettings;
        world.debugSettings = worldDebugSettings;
        world.TryInitializeDefaults();
        featuresListCategories.Initialize(world, callLateInitialization);
        initializeSceneCallback?.Invoke(world, callLateInitialization);
    }

    /// <summary>Takes all features out again, the last one first. Releasing the world does so too.</summary>
    protected static void DeInitializeFeatures(World world) => world.RemoveFeatures();
}
