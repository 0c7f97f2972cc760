namespace Orrery;

/// <summary>Owns the world of the battle's scene: builds it, loads it once the match is known, and runs it each frame.</summary>
public sealed class OrreryInitializer : Scenescript
{
    /// <summary>
    /// The most seconds by which a frame advances the battle. After a longer one, such as when the machine slept, the battle continues where it was. Only
    /// matches between people catch up, by their own clock.
    /// </summary>
    const float maxFrameSeconds = 1f;

    /// <summary>
    /// The limit in a match against a bot on a server, whose clock continues. After a longer pause the game reconnects, and reports its own time.
    /// </summary>
    const float maxFrameSecondsInMatch = 6f;

    // Milliseconds that a frame may spend on ticks while a battle catches up in small steps.
    const int minTickMilliseconds = 14,
        maxTickMilliseconds = 200;

    World? world;

    /// <summary>Seconds of a tick, unless the battle wants another one.</summary>
    public float tickTime = 0.033f;

    /// <summary>How many ticks ahead commands are scheduled.</summary>
    public uint inputTicks = 3;

    /// <summary>Capacity for entities. It must be the same for all peers, since entity ids depend on it.</summary>
    public int entitiesCapacity = 200;

    public bool usePingBasedInputTicks = true;
    public uint maxInputTickBasedOnPing = 4;

    protected override void OnUpdate(float delta)
    {
        if (world == null && !Battle.isPreparing)
            Prepare();
        if (world == null || !Battle.isPrepared)
            return;
        if (Battle.isMatchFound && !world.IsLoading() && !world.IsLoaded() && world.loadingError == null)
            world.Load(() => world?.SaveResetState<OrreryState>());
        if (world is { isPaused: false } && world.IsLoaded())
            Simulate(world, math.min(delta, IsOnServer(world) ? maxFrameSecondsInMatch : maxFrameSeconds));
    }

    static bool IsOnServer(World world) => world.GetModule<NetworkModule>()!.GetNetworkType() != Loam.ECS.NetworkType.RunLocal;

    protected override void OnDestroyed()
    {
        if (world is { isActive: true })
            WorldUtilities.ReleaseWorld(ref world);
    }

    void Prepare()
    {
        Battle.isPreparing = true;
        try
        {
            WorldUtilities.CreateWorld(ref world, Battle.customTickTime ?? tickTime);
            BuildWorld(world, this);
            SceneViewInitializer.InitializeScene(world);
            Battle.isPrepared = true;
        }
        catch (Exception e)
        {
            Battle.preparationError = e;
        }
    }

    /// <summary>Everything that a battle's world needs before its map. Tests build theirs with it too.</summary>
    internal static void BuildWorld(World world, OrreryInitializer settings)
    {
        world.AddModule<FPSModule>();
        world.AddModule<StatesHistoryModule>();
        world.GetModule<StatesHistoryModule>()!.SetTicksForInput(settings.inputTicks, settings.maxInputTickBasedOnPing, settings.usePingBasedInputTicks);
        world.AddModule<NetworkModule>();
        world.AddModule<ReplaysModule>();
        ComponentsInitializer.InitTypeId();
        var state = PoolStates<OrreryState>.Spawn();
        state.Initialize(world, freeze: false, restore: false);
        world.SetState(state);
        world.SetSeed(1);
        world.SetEntitiesCapacity(settings.entitiesCapacity);
        BattleFeatures.Create().Initialize(world, callLateInitialization: true);
    }

    static void Simulate(World world, float delta)
    {
        // In slow frames, ticks may take half of the time. With the usual limit a slow machine would never catch up.
        world.settings.frameFixValue = Math.Clamp((int)(delta * 1000f / 2f), minTickMilliseconds, maxTickMilliseconds);
        world.PreUpdate(delta);
        world.Update(delta);
        world.LateUpdate(delta);
    }
}
