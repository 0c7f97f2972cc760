using Backend.Accounts;
using Backend.Configuration;
using Backend.Rules;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;
using Grpc.Core;
using Microsoft.Extensions.DependencyInjection;

namespace Backend.Tests;

public sealed class LeaderboardTests
{
    [Fact]
    public async Task PlayersAreRankedAndRewardedOnceWhenTheTourIsOver()
    {
        IServiceProvider services = null!;
        await using var backend = await TestBackend.StartAsync(routes => services = routes.ServiceProvider);
        using var first = await backend.LoginAsync("first");
        using var second = await backend.LoginAsync("second");
        using var third = await backend.LoginAsync("third");
        // The earlier one of two equal scores stands higher.
        await Score(second, 30);
        await Score(third, 10);
        await Score(first, 40);
        await Score(third, 20);

        var board = new LeaderboardService.LeaderboardServiceClient(first.Calls);
        var tour = (await board.GetLeaderboardStatusAsync(new LeaderboardStatusRequest())).Tours.Single(tour => tour.Status == LeaderboardSeasonStatus.Active);
        Assert.Equal((40, true, false), (tour.Score, tour.Participated, tour.CanTakeRewards));
        var page = await board.GetLeaderboardAsync(new LeaderboardRequest { Season = tour.Season, Tour = tour.Tour, Division = tour.Division, Page = 1 });
        Assert.Equal([await Id(first), await Id(second), await Id(third)], page.Rows.Select(row => row.ProfileBase.Id));
        Assert.Equal([1, 2, 3], page.Rows.Select(row => row.Position));
        var own = await new LeaderboardService.LeaderboardServiceClient(third.Calls).GetLeaderboardPositionAsync(
            new LeaderboardPositionRequest { Season = tour.Season, Tour = tour.Tour, Division = tour.Division });
        Assert.Equal(3, own.MyRow.Position);

        var request = new LeaderboardRewardsRequest { Season = tour.Season, Tour = tour.Tour };
        await Refused(board, request);
        backend.Clock.Advance(tour.EndDate.ToDateTime() - backend.Clock.GetUtcNow().UtcDateTime);
        using var back = await backend.LoginAsync("first");
        board = new LeaderboardService.LeaderboardServiceClient(back.Calls);
        Assert.Contains((await board.GetLeaderboardStatusAsync(new LeaderboardStatusRequest())).Tours, over => over.Tour == tour.Tour && over.CanTakeRewards);
        var reward = (await board.GetLeaderboardRewardsAsync(request)).Rewards.Single();
        Assert.Equal(1, reward.Position.MyRow.Position);
        Assert.NotEmpty(reward.Rewards);
        await Refused(board, request);

        async Task Score(TestPlayer player, int change)
        {
            var config = services.GetRequiredService<CurrentConfig>();
            services.GetRequiredService<Players>().Find(await Id(player))!.Change(state =>
            {
                Leaderboard.AddScore(state, change, config.Current, config.Now);
                return true;
            });
            backend.Clock.Advance(TimeSpan.FromMinutes(1));
        }
    }

    [Fact]
    public async Task ADivisionIsJoinedOnceAndOnlyWithACardForIt()
    {
        await using var backend = await TestBackend.StartAsync();
        using var player = await backend.LoginAsync("first");
        var board = new LeaderboardService.LeaderboardServiceClient(player.Calls);
        var tours = (await board.GetLeaderboardStatusAsync(new LeaderboardStatusRequest())).Tours;
        var tour = tours.Single(tour => tour.Status == LeaderboardSeasonStatus.Active);
        Assert.Equal(StatusCode.NotFound, await Join(9, tour));
        // The cards of new players have level 1.
        Assert.Equal(StatusCode.FailedPrecondition, await Join(3, tour));
        Assert.Equal(StatusCode.FailedPrecondition, await Join(1, tours.First(other => other != tour)));
        Assert.Equal(StatusCode.OK, await Join(1, tour));
        Assert.Equal(StatusCode.FailedPrecondition, await Join(1, tour));

        async Task<StatusCode> Join(int division, LeaderboardTourInfo of)
        {
            try
            {
                var answer = await board.JoinDivisionAsync(new JoinDivisionRequest { Season = of.Season, Tour = of.Tour, Division = division });
                Assert.Contains(answer.Tours, joined => joined.Tour == of.Tour && joined.Division == division && joined.Participated);
                return StatusCode.OK;
            }
            catch (RpcException e)
            {
                return e.StatusCode;
            }
        }
    }

    static async Task<long> Id(TestPlayer player) => (await player.Profile.GetCurrentProfileAsync(new Empty())).Base.Id;

    static async Task Refused(LeaderboardService.LeaderboardServiceClient board, LeaderboardRewardsRequest request) =>
        Assert.Equal(StatusCode.FailedPrecondition, (await Assert.ThrowsAsync<RpcException>(async () => await board.GetLeaderboardRewardsAsync(request))).StatusCode);
}
