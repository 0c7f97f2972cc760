using Loam.ECS.Tests.Sample;

namespace Loam.ECS.Tests;

public sealed class RollbackTests
{
    [Theory]
    [InlineData(1)]
    [InlineData(8)]
    public void TicksSimulatedAgainEndAlike(int ticks)
    {
        using var test = new TestWorld();
        SampleBattle.Begin(test.world);
        test.world.syncTest = new SyncTest(ticks);
        test.Run(300);
        Assert.Equal(301 - ticks, test.world.syncTest.comparisons);
        Assert.True(SampleBattle.Kills(test.world) > 50);
    }

    [Fact]
    public void TwoWorldsWithOneSeedPlayAlike()
    {
        using var first = new TestWorld();
        SampleBattle.Begin(first.world);
        first.Run(300);
        using var second = new TestWorld();
        SampleBattle.Begin(second.world);
        second.Run(300);
        Assert.Null(StateComparison.FindDifference(first.state, second.state));
    }
}
