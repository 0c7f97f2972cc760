using Loam.ECS.Tests.Sample;

namespace Loam.ECS.Tests;

public sealed class WorldTests
{
    [Fact]
    public void ARunningBattleAllocatesNothing()
    {
        using var test = new TestWorld();
        SampleBattle.Begin(test.world);
        test.Run(400);
        uint tick = 400;
        Allocations.AssertNone(() =>
        {
            test.world.SetFromToTicks(tick, tick += 100);
            test.world.UpdateLogic(0f);
        });
    }

    [Fact]
    public void AFaultySystemIsReportedOnceAndDoesNotStopOthers()
    {
        var ran = new List<string>();
        using var test = new TestWorld(
            () => new StepSystem(world => ran.Add($"first {world.GetCurrentTick()}")),
            () => new StepSystem(world => throw new InvalidOperationException("Broken")),
            () => new StepSystem(_ => ran.Add("third"))
        );
        test.world.SetFromToTicks(0, 2);
        test.world.UpdateLogic(0f);
        Assert.Equal(["first 0", "third", "first 1", "third"], ran);
        Assert.Equal(2, test.world.GetCurrentTick().v);
        Assert.Equal(WorldStep.None, test.world.currentStep);
        Assert.Single(LoggedErrors.Take(), error => error.Contains("Broken"));
    }

    [Fact]
    public void AFaultyHookEndsNeitherTickNorFrame()
    {
        using var test = new TestWorld();
        Action<World, WorldCallbackStep> broken = (_, _) => throw new InvalidOperationException("Broken");
        WorldStaticCallbacks.onWorldStep += broken;
        test.world.SetFromToTicks(0, 3);
        test.world.UpdateLogic(0f);
        WorldStaticCallbacks.onWorldStep -= broken;
        Assert.Equal(3, test.world.GetCurrentTick().v);
        Assert.Equal(3, LoggedErrors.Take().Count);
    }

    /// <summary>A battle may be left because of something that happens in it.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AWorldThatIsReleasedInsideOfAStepEndsAfterIt(bool isTick)
    {
        using var other = new TestWorld();
        var ended = new List<World>();
        Action<World> note = ended.Add;
        WorldStaticCallbacks.onDispose += note;
        World? slot = null;
        WorldUtilities.CreateWorld(ref slot, tickTime: 0.1f);
        var world = slot;
        world.SetState(new State());
        var feature = new LeaveFeature { leave = () => WorldUtilities.ReleaseWorld(ref slot), leavesInTick = isTick };
        world.AddFeature(feature);
        for (int i = 0; i < 9000; i++)
            world.AddEntity().Set<Health>();
        WorldUtilities.SetWorld(other.world);

        world.SetFromToTicks(0, 5);
        world.PreUpdate(0.1f);
        world.Update(0.1f);
        world.LateUpdate(0.1f);
        WorldStaticCallbacks.onDispose -= note;
        Assert.Equal((null, false), (slot, world.isActive));
        Assert.Equal([world], ended);
        Assert.Equal(isTick ? 9000 : 0, feature.steps);
        Assert.DoesNotContain(world, Worlds.registeredWorlds);
        Assert.Empty(LoggedErrors.Take());
        other.Run();
    }

    [Theory]
    [InlineData(FrameFixBehaviour.None, 0, 15)]
    [InlineData(FrameFixBehaviour.AsyncOverTicksPerFrame, 2, 12)]
    [InlineData(FrameFixBehaviour.ExceptionOverTicksPreFrame, 0, 15)]
    [InlineData(FrameFixBehaviour.ExceptionOverTicksPreFrame, 4, 0)]
    public void AFrameSimulatesNoMoreTicksThanAllowed(FrameFixBehaviour type, int value, int reached)
    {
        using var test = new TestWorld();
        test.world.settings.frameFixType = type;
        test.world.settings.frameFixValue = value;
        test.world.SetFromToTicks(10, 15);
        var error = Record.Exception(() => test.world.UpdateLogic(0f));
        Assert.Equal(reached, test.world.GetCurrentTick().v);
        Assert.Equal(reached == 0 ? "Simulation failed because of ticks count is out of range: [10..15)" : null, error?.Message);
    }

    [Fact]
    public void SystemsRunInTheOrderOfTheirPasses()
    {
        var ran = new List<string>();
        using var test = new TestWorld(() => new Everything("a", ran), () => new Everything("b", ran));
        test.Run(2);
        Assert.Equal("a pre,b pre,a,b,a post,b post", string.Join(',', ran));
    }

    [Fact]
    public void VisualCodeThatChangesTheSimulationIsReported()
    {
        using var test = new TestWorld(() => new Meddler());
        new Entity("Unit").Set<Health>();
        test.world.PreUpdate(0.1f);
        Assert.Equal("PreUpdate, state hash changed! State must be immutable outside of LogicTick", Assert.Single(LoggedErrors.Take()));
    }

    [Fact]
    public void ExclusiveLoadersBlockOthers()
    {
        var log = new List<string>();
        var completions = new Dictionary<string, Action>();
        using var test = new TestWorld(
            () => new Loader("a", log, completions),
            () => new LoneLoader("b", log, completions),
            () => new Loader("c", log, completions)
        );
        test.world.Load(() => log.Add("done"));
        Assert.Equal(["a"], log);
        completions["a"]();
        Assert.Equal(["a", "b"], log);
        Assert.False(test.world.IsLoaded());
        completions["b"]();
        completions["c"]();
        Assert.Equal(["a", "b", "c", "done"], log);
        Assert.True(test.world.IsLoaded());
    }

    [Fact]
    public void ALoaderThatFailsEndsTheLoadWithItsError()
    {
        using var test = new TestWorld(() => new Unloadable());
        test.world.Load(() => Assert.Fail("The battle must not begin."));
        Assert.False(test.world.IsLoading());
        Assert.False(test.world.IsLoaded());
        Assert.Equal("No map", test.world.loadingError?.Message);
        Assert.Contains("Unloadable could not load. The battle cannot begin.", LoggedErrors.Take());
    }

    [Theory]
    [InlineData(1u)]
    [InlineData(123456u)]
    public void RandomNumbersFollowTheSeed(uint seed)
    {
        using var test = new TestWorld();
        test.world.SetSeed(seed);
        var first = Enumerable.Range(0, 50).Select(_ => test.world.GetRandomRange(-3, 4)).ToList();
        test.world.SetSeed(seed);
        Assert.Equal(first, Enumerable.Range(0, 50).Select(_ => test.world.GetRandomRange(-3, 4)));
        Assert.Equal(-3, first.Min());
        Assert.Equal(3, first.Max());
        Assert.Equal(7, test.world.GetRandomRange(7, 7));
        Assert.All(Enumerable.Range(0, 50), _ => Assert.InRange(test.world.GetRandomValue(), 0f, 0.9999999f));
    }

    [Fact]
    public void FloatingPointResultsAreThoseOfEveryOtherMachine() => Assert.Equal("3FE253646000000003FEA3BA180000000", World.GetIEEEFloat());

    sealed class Everything(string name, List<string> ran) : SystemBase, IAdvanceTickPre, IAdvanceTick, IAdvanceTickPost, IAdvanceTickStep
    {
        public Tick step => 2;

        public void AdvanceTickPre(in float deltaTime) => ran.Add($"{name} pre");

        public void AdvanceTick(in float deltaTime) => ran.Add(name);

        public void AdvanceTickPost(in float deltaTime) => ran.Add($"{name} post");
    }

    sealed class LeaveFeature : Feature
    {
        public required Action leave;
        public bool leavesInTick;
        public int steps;

        protected override void OnConstruct() => systemGroup!.AddSystem(new LeaveSystem(this));

        sealed class LeaveSystem(LeaveFeature feature) : SystemBase, ISystemFilter, IUpdate
        {
            public Filter CreateFilter() => Filter.Create().With<Health>().Push();

            public void AdvanceTick(in Entity entity, in float deltaTime)
            {
                if (feature.steps++ == 0)
                    feature.leave();
            }

            public void Update(in float deltaTime)
            {
                if (!feature.leavesInTick)
                    feature.leave();
            }
        }
    }

    sealed class Meddler : SystemBase, IUpdate
    {
        public void Update(in float deltaTime) => new Entity(1, 1).Get<Health>().value = 1f;
    }

    sealed class Unloadable : SystemBase, ILoadableSystem
    {
        public void Load(Action onComplete) => throw new InvalidOperationException("No map");
    }

    class Loader(string name, List<string> log, Dictionary<string, Action> completions) : SystemBase, ILoadableSystem
    {
        public void Load(Action onComplete)
        {
            log.Add(name);
            completions[name] = onComplete;
        }
    }

    sealed class LoneLoader(string name, List<string> log, Dictionary<string, Action> completions) : Loader(name, log, completions), ILoadableSync;
}
