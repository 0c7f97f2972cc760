using Cindermoor.Interop;
using Cindermoor.Interop.Transport;
using Google.Protobuf.WellKnownTypes;
using Grpc.Core;

namespace Backend.Tests;

public sealed class MatchTests
{
    static readonly Empty Empty = new();

    [Theory]
    [InlineData(CallTransport.Http2), InlineData(CallTransport.WebSocket)]
    public async Task AWinCountsOnceHoweverOftenItIsReported(CallTransport transport)
    {
        await using var backend = await TestBackend.StartAsync();
        using var player = await backend.LoginAsync(transport: transport);
        var before = await player.Profile.GetCurrentProfileAsync(Empty);
        int pool = (await player.Quests.RefillTrophyPoolAsync(Empty)).TrophiesCount;
        var match = await FindAsync(player);
        Assert.Equal([backend.Address.AbsoluteUri], match.ServiceUrl.Urls);
        Assert.Equal([before.Base.Id, 0], match.Players.Select(side => side.Profile.Id));
        Assert.All(match.Players, side => Assert.Equal(10, side.Units.Count(unit => unit.UnitId % 1000 > 100)));

        var answer = await FinishAsync(player, match, before.Base.Id, FinishMatchResult.Win);
        Assert.Equal(answer, await FinishAsync(player, match, before.Base.Id, FinishMatchResult.Win));
        int won = answer.Results.Single().RatingDelta;
        Assert.InRange(won, 1, pool);
        Assert.Equal(pool - won, (await player.Quests.RefillTrophyPoolAsync(Empty)).TrophiesCount);
        var after = await player.Profile.GetCurrentProfileAsync(Empty);
        Assert.Equal((before.Base.Rating + won, 1, 1), (after.Base.Rating, after.Statistics.GamesCount, after.Statistics.WinCount));
        Assert.Equal(won, answer.LeaderboardUpdate.TotalScore);
        // Five territories are a task of the pass.
        Assert.Equal(60, answer.QuestsChanged.Single(board => board.Type == QuestType.BattlePass).Score);

        using var other = await backend.LoginAsync("other");
        Assert.Equal(StatusCode.NotFound, (await Assert.ThrowsAsync<RpcException>(() => FinishAsync(other, match, 2, FinishMatchResult.Win))).StatusCode);
    }

    [Fact]
    public async Task WinsAreWorthNothingOnceThePoolIsEmpty()
    {
        await using var backend = await TestBackend.StartAsync();
        using var player = await backend.LoginAsync();
        long id = (await player.Profile.GetCurrentProfileAsync(Empty)).Base.Id;
        int pool = (await player.Quests.RefillTrophyPoolAsync(Empty)).TrophiesCount, won = 0;
        for (int battle = 0; battle < 12; battle++)
            won += (await FinishAsync(player, await FindAsync(player), id, FinishMatchResult.Win)).Results.Single().RatingDelta;
        Assert.Equal(pool, won);

        var defeat = await FinishAsync(player, await FindAsync(player), id, FinishMatchResult.Defeat);
        Assert.True(defeat.Results.Single().RatingDelta < 0);
        // He has come up on the way.
        Assert.Equal(2, defeat.League);
    }

    static async Task<MatchInfo> FindAsync(TestPlayer player)
    {
        using var search = new MatchmakingService.MatchmakingServiceClient(player.Calls).Matchmake(new MatchmakeRequest { DeckId = 1, MapId = { 1 } });
        Assert.True(await search.ResponseStream.MoveNext());
        return search.ResponseStream.Current.Match;
    }

    static async Task<BattleFinishMatchResponse> FinishAsync(TestPlayer player, MatchInfo match, long id, FinishMatchResult result)
    {
        using var battle = new BattleService.BattleServiceClient(player.Calls).Echo(new Metadata { { "matchId", $"{match.MatchId}" } });
        var done = new PlayerBattleStatistics { PlayerId = id, Captures = { Enumerable.Repeat(new PlayerBattleStatistics.Types.Capture(), 5) } };
        await battle.RequestStream.WriteAsync(Any.Pack(new BattleStatistics { Statistics = { done } }));
        await battle.RequestStream.WriteAsync(Any.Pack(new BattleFinishMatchRequest { Players = { new BattleFinishMatchRequest.Types.PlayerMatchResult { Id = id, Result = result } } }));
        Assert.True(await battle.ResponseStream.MoveNext());
        return battle.ResponseStream.Current.Unpack<BattleFinishMatchResponse>();
    }
}
