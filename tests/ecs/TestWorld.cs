using Hollin;

namespace Loam.ECS.Tests;

/// <summary>A world with the systems that a test names, driven tick by tick.</summary>
sealed class TestWorld : IDisposable
{
    readonly List<string> errors = [];
    World? slot;

    public TestWorld(params Func<ISystemBase>[] systems)
    {
        Log.MessageLogged += Keep;
        WorldUtilities.CreateWorld(ref slot, tickTime: 0.1f, seed: 7);
        world = slot;
        world.SetState(new State());
        world.TryInitializeDefaults();
        world.AddFeature(new SystemsFeature(systems));
    }

    public World world { get; }
    public State state => world.currentState!;

    public void Run(int ticks = 1)
    {
        var from = world.GetCurrentTick();
        world.SetFromToTicks(from, from + ticks);
        world.UpdateLogic(0f);
        Assert.Empty(errors);
    }

    /// <summary>What the framework logged as wrong since the last call; the test expects it.</summary>
    public List<string> TakeErrors()
    {
        var taken = errors.ToList();
        errors.Clear();
        return taken;
    }

    public void Dispose()
    {
        Log.MessageLogged -= Keep;
        WorldUtilities.ReleaseWorld(ref slot);
    }

    void Keep(LogType type, string message)
    {
        if (type is LogType.Error or LogType.Exception)
            errors.Add(message);
    }

    sealed class SystemsFeature(Func<ISystemBase>[] systems) : Feature
    {
        protected override void OnConstruct()
        {
            foreach (var make in systems)
                systemGroup!.AddSystem(make());
        }
    }
}

/// <summary>A system made of a method, for tests that need only one.</summary>
sealed class Do(Action<World> step) : SystemBase, IAdvanceTick
{
    public void AdvanceTick(in float deltaTime) => step(world);
}
