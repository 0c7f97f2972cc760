using Loam.ECS.Tests.Sample;

namespace Loam.ECS.Tests;

public sealed class RollbackTests
{
    struct Remark : IComponentOneShot
    {
        public float value;
    }

    [Theory]
    [InlineData(1)]
    [InlineData(8)]
    public void TicksAfterARollbackGiveTheSameState(int ticks)
    {
        using var test = new TestWorld();
        SampleBattle.Begin(test.world);
        test.world.syncTest = new SyncTest(ticks);
        test.Run(300);
        Assert.Equal(301 - ticks, test.world.syncTest.comparisons);
        Assert.True(SampleBattle.Kills(test.world) > 50);
    }

    [Fact]
    public void WorldsWithTheSameSeedGiveTheSameState()
    {
        using var first = new TestWorld();
        SampleBattle.Begin(first.world);
        first.Run(300);
        using var second = new TestWorld();
        SampleBattle.Begin(second.world);
        second.Run(300);
        Assert.Null(StateComparison.FindDifference(first.state, second.state));
    }

    /// <summary>One-tick entities created in a tick's last step live until the next tick, and rollbacks start between the two.</summary>
    [Fact]
    public void EntitiesBetweenTwoTicksFollowARollback()
    {
        using var test = new TestWorld(() =>
            new StepSystem(static world =>
            {
                world.AddEntity("", EntityFlag.OneShot);
                world.GetSharedData<Speed>().value += world.sharedEntity.ReadOneShot<Remark>().value;
                if (world.GetCurrentTick() % 3 == 1 && world.ReadSharedData<Target>().value is var emptied && emptied.IsAlive())
                    emptied.Set<Speed>();
            })
        );
        Action<World, WorldCallbackStep> lastStep = static (world, step) =>
        {
            if (step != WorldCallbackStep.LogicTick)
                return;
            world.sharedEntity.SetOneShot(new Remark { value = world.GetCurrentTick().v });
            if (world.GetCurrentTick() % 5 == 4)
                world.AddEntity("", EntityFlag.OneShot).SetOneShot<IsEntityEmptyOneShot>();
            if (world.GetCurrentTick() % 3 != 0)
                return;
            var emptied = world.AddEntity("", EntityFlag.DestroyWithoutComponents).Set<Health>();
            emptied.Remove<Health>();
            world.SetSharedData(new Target { value = emptied });
        };
        WorldStaticCallbacks.onWorldStep += lastStep;
        try
        {
            test.world.syncTest = new SyncTest(ticks: 3);
            test.Run(59);
        }
        finally
        {
            WorldStaticCallbacks.onWorldStep -= lastStep;
        }
        Assert.Equal(1 + 20, test.state.storage.AliveCount);
        Assert.Equal(57 * 58 / 2, test.world.ReadSharedData<Speed>().value);
    }
}
