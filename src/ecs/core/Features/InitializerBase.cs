using Hollin;

namespace Loam.ECS;

/// <summary>Creates a world from configured data. The game's own initializer derives from it and updates the world.</summary>
public abstract class InitializerBase : Scenescript
{
    static Action<World, bool>? initializeSceneCallback;

    /// <summary>The features of the battle.</summary>
    public FeaturesListCategories featuresListCategories = new();

    /// <summary>General settings of the world.</summary>
    public WorldSettings worldSettings = WorldSettings.Default;

    /// <summary>Settings for debugging tools.</summary>
    public WorldDebugSettings worldDebugSettings = WorldDebugSettings.Default;

    /// <summary>Registers a callback that receives each world after its features were created, and whether the late stage ran.</summary>
    public static void RegisterSceneCallback(Action<World, bool> callback) => initializeSceneCallback += callback;

    /// <summary>Applies the settings and adds the features. The world must already have its modules and its state.</summary>
    protected void Initialize(World world, bool callLateInitialization)
    {
        world.settings = worldSettings;
        world.debugSettings = worldDebugSettings;
        world.TryInitializeDefaults();
        featuresListCategories.Initialize(world, callLateInitialization);
        initializeSceneCallback?.Invoke(world, callLateInitialization);
    }

    /// <summary>Removes all features, the last one first. Releasing the world does the same.</summary>
    protected static void DeInitializeFeatures(World world) => world.RemoveFeatures();
}
