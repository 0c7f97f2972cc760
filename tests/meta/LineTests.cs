namespace Orrery.Meta.Tests;

/// <summary>What a bad line, or a change of the account, must leave no trace of.</summary>
public sealed class LineTests
{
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
