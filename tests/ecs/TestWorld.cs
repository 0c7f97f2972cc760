namespace Loam.ECS.Tests;

/// <summary>A world with the systems that a test names, driven tick by tick.</summary>
sealed class TestWorld : IDisposable
{
    World? slot;

    public TestWorld(params Func<ISystemBase>[] systems)
    {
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
        LoggedErrors.AssertNone();
    }

    public void Dispose() => WorldUtilities.ReleaseWorld(ref slot);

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
sealed class StepSystem(Action<World> step) : SystemBase, IAdvanceTick
{
    public void AdvanceTick(in float deltaTime) => step(world);
}
