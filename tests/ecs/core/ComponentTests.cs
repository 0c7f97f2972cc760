namespace Loam.ECS.Tests;

public struct Health : IStructComponent
{
    public float value;
}

public struct Speed : IStructComponent
{
    public float value;
}

public struct IsStunned : IStructComponent;

public struct Hit : IStructComponent
{
    public Entity by;
    public float damage;
}

public struct Title : IStructComponent
{
    public string? text;
}

public struct Cursed : IComponentDisposable<Cursed>
{
    public int value;

    public void OnDispose(ref MemoryAllocator allocator) => throw new InvalidOperationException($"Cannot go with {value}");

    public void ReplaceWith(ref MemoryAllocator allocator, in Cursed other) => value = other.value;

    public void CopyFrom(ref MemoryAllocator allocator, in Cursed other) => value = other.value;
}

public sealed class ComponentTests
{
    [Fact]
    public void ComponentsAreSetReadChangedAndRemoved()
    {
        using var test = new TestWorld();
        var unit = new Entity("Unit");

        Assert.False(unit.Has<Health>());
        Assert.Equal(0f, unit.Read<Health>().value);
        unit.Set(new Health { value = 10f }).Set<IsStunned>().Set(new Title { text = "Scout" });
        unit.Get<Health>().value -= 3f;

        Assert.Equal(7f, unit.Read<Health>().value);
        Assert.True(unit.Has<IsStunned>());
        Assert.Equal("Scout", unit.Read<Title>().text);
        Assert.True(unit.Remove<Health>());
        Assert.False(unit.Remove<Health>());
        Assert.False(unit.TryRead<Health>(out var gone));
        Assert.Equal(0f, gone.value);
        unit.Get<Speed>();
        Assert.True(unit.Has<Speed>());
    }

    [Fact]
    public void ReferencesStayGoodWhileTheStorageGrows()
    {
        using var test = new TestWorld(() =>
            new StepSystem(_ =>
            {
                var first = new Entity("First");
                ref var health = ref first.Get<Health>();
                for (int i = 0; i < 1000; i++)
                    new Entity("Other").Set(new Health { value = i });
                health.value = 42f;
                Assert.Equal(42f, first.Read<Health>().value);
            })
        );
        test.Run();
        Assert.Equal(42f, new Entity(1, 1).Read<Health>().value);
        for (int i = 0; i < 1000; i++)
            Assert.Equal(i, new Entity(i + 2, 1).Read<Health>().value);
    }

    [Fact]
    public void ComponentsOfOneTickAreSeenByTheSystemsThatTheirLifetimeNames()
    {
        var seen = new List<string>();
        Entity unit = default;
        Func<ISystemBase> Watch(string name) =>
            () =>
                new Watcher(() =>
                {
                    if (unit.Has<Hit>())
                        seen.Add($"{Worlds.currentWorld.GetCurrentTick()} {name} below");
                    if (unit.Has<IsStunned>())
                        seen.Add($"{Worlds.currentWorld.GetCurrentTick()} {name} next");
                });
        using var test = new TestWorld(
            Watch("before"),
            () =>
                new StepSystem(world =>
                {
                    if (world.GetCurrentTick() != 0)
                        return;
                    unit = new Entity("Unit");
                    unit.Set(new Hit { damage = 1f }, ComponentLifetime.NotifyAllSystemsBelow);
                    unit.Set<IsStunned>(ComponentLifetime.NotifyAllSystems);
                }),
            Watch("after")
        );
        test.Run(3);
        Assert.Equal(["0 after below", "1 before next", "1 after next"], seen);
    }

    [Fact]
    public void PostponedEventsComeInALaterTick()
    {
        var seen = new List<(int tick, float damage)>();
        Entity unit = default;
        using var test = new TestWorld(
            () =>
                new StepSystem(world =>
                {
                    if (world.GetCurrentTick() == 0)
                        (unit = new Entity("Unit")).Set(new Hit { damage = 2f }, ComponentLifetime.NotifyAllSystems);
                    else if (world.GetCurrentTick() < 3)
                        world.currentState!.PostponeNotifications(entity => entity == unit);
                }),
            () =>
                new Watcher(() =>
                {
                    if (unit.Has<Hit>())
                        seen.Add(((int)Worlds.currentWorld.GetCurrentTick().v, unit.Read<Hit>().damage));
                })
        );
        test.Run(5);
        Assert.Equal([(3, 2f)], seen);
    }

    [Fact]
    public void AFailedRemovalDoesNotStopOthers()
    {
        using var test = new TestWorld();
        var unit = new Entity("Unit");
        unit.Set(new Cursed { value = 3 }, ComponentLifetime.NotifyAllSystems);
        unit.Set(new Hit { damage = 1f }, ComponentLifetime.NotifyAllSystems);
        test.world.SetFromToTicks(0, 2);
        test.world.UpdateLogic(0f);
        Assert.False(unit.Has<Hit>());
        Assert.Contains("Cannot go with 3", Assert.Single(LoggedErrors.Take()));
    }

    [Theory]
    [InlineData(ComponentLifetime.NotifyAllSystemsBelow, 4)]
    [InlineData(ComponentLifetime.NotifyAllSystems, 5)]
    public void TimedComponentsGoWhenTheirTimeIsUp(ComponentLifetime lifetime, int goneAfter)
    {
        using var test = new TestWorld(() =>
            new StepSystem(world =>
            {
                if (world.GetCurrentTick() == 0)
                    new Entity("Unit").Set(new Speed { value = 2f }, lifetime, 0.35f);
            })
        );
        var unit = new Entity(1, 1);
        for (int tick = 1; tick <= goneAfter; tick++)
        {
            test.Run();
            bool isThere = tick < goneAfter && (tick > 1 || lifetime == ComponentLifetime.NotifyAllSystemsBelow);
            Assert.Equal(isThere, unit.Has<Speed>());
        }
    }

    /// <summary>Stunned for 0.5 s in tick 0; in tick 2 the stun is taken off, or set anew.</summary>
    [Theory]
    [InlineData("", 0.8f, 5)]
    [InlineData("remove", 0.8f, 10)]
    [InlineData("remove", 0f, 100)]
    [InlineData("", 0f, 100)]
    public void AnOldTimeDoesNotEndANewComponent(string before, float seconds, int goneAfter)
    {
        using var test = new TestWorld(() =>
            new StepSystem(world =>
            {
                var unit = new Entity(1, 1);
                if (world.GetCurrentTick() == 0)
                    unit.Set(new Speed(), ComponentLifetime.NotifyAllSystemsBelow, 0.45f);
                if (world.GetCurrentTick() != 2)
                    return;
                if (before == "remove")
                    unit.Remove<Speed>();
                unit.Set(new Speed(), seconds > 0f ? ComponentLifetime.NotifyAllSystemsBelow : ComponentLifetime.Infinite, seconds - 0.05f);
            })
        );
        var unit = new Entity("Unit");
        int there = 0;
        for (; there < 100 && (there == 0 || unit.Has<Speed>()); there++)
            test.Run();
        Assert.Equal(goneAfter, there);
    }

    sealed class Watcher(Action look) : SystemBase, IAdvanceTick
    {
        public void AdvanceTick(in float deltaTime) => look();
    }
}
