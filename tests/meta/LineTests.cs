using Grpc.Core;

namespace Orrery.Meta.Tests;

/// <summary>What a bad line, or a change of the account, must leave no trace of.</summary>
public sealed class LineTests
{
    [Fact]
    public void AnAnswerThatNobodyHasTakenBeforeTheEndIsForgotten()
    {
        using var game = new TestGame();
        var late = Metagame.quests.UpdateFromServerAsync(seasonChanged: false);
        Assert.True(SpinWait.SpinUntil(() => App.CallsThrottle.UntilAnswered().IsCompleted, TimeSpan.FromSeconds(60)));
        game.Unload();
        Assert.Throws<RpcException>(() => game.Run(late));
    }

    [Fact]
    public void NewsThatComeWithTheEndAreNotTold()
    {
        using var game = new TestGame(load: false);
        var line = new TaskCompletionSource();
        game.faults.Hold("Subscribe", line.Task);
        Assert.Null(game.Load());
        int told = 0;
        Net.Session.current.serverEvents.pingEvent += _ => told++;
        line.SetResult();
        // Nobody can see from here that they have arrived.
        Thread.Sleep(300);
        game.Unload();
        game.Advance(TimeSpan.FromSeconds(1));
        Assert.Equal(0, told);
    }

    [Fact]
    public void TheNextPlayerSeesNothingOfTheLast()
    {
        using var game = new TestGame();
        game.Run(Metagame.quests.bountyBoard.UpdateFullState(BountyBoard.LoadingType.None));
        Assert.NotNull(Metagame.quests.bountyBoard.bountyBoardStatus.Value);
        Metagame.quests.newbiesBoard.SetFetching(NewbiesBoard.LoadingType.FullFetch);
        Metagame.privateRoomCode = "OTHERS";
        game.Unload();
        Assert.Null(game.Load());
        Assert.Null(Metagame.quests.bountyBoard.bountyBoardStatus.Value);
        Assert.Equal(NewbiesBoard.LoadingType.None, Metagame.quests.newbiesBoard.isFetchingNewbiesBoard.Value);
        Assert.Null(Metagame.privateRoomCode);
    }
}
