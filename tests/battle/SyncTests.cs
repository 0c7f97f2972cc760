namespace Orrery.Tests;

public sealed class SyncTests
{
    [Fact]
    public void EveryTickEndsAlikeWhenItIsSimulatedAgain()
    {
        using var battle = TestBattle.Start();
        battle.world.syncTest = new SyncTest(ticks: 8, static () => new OrreryState());
        battle.Run(200);
        Assert.True(battle.world.syncTest.comparisons > 150);
    }
}
