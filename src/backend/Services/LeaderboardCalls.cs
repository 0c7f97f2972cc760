using Backend.Configuration;
using Cindermoor.Interop;
using Grpc.Core;

namespace Backend.Services;

/// <summary>The tours run, but nobody takes part before ranked battles are served: every page is empty.</summary>
internal sealed class LeaderboardCalls(CurrentConfig config) : LeaderboardService.LeaderboardServiceBase
{
    public override Task<LeaderboardStatusResponse> GetLeaderboardStatus(LeaderboardStatusRequest request, ServerCallContext context)
    {
        var now = config.Now;
        var answer = new LeaderboardStatusResponse();
        foreach (var tour in config.Current.Tables.Leaderboard.Tours)
        {
            answer.Tours.Add(new LeaderboardTourInfo
            {
                Season = tour.Season,
                Tour = tour.Tour,
                Division = 1,
                StartDate = tour.StartDate,
                EndDate = tour.EndDate,
                Status = StatusOf(tour, now),
            });
        }
        return Task.FromResult(answer);
    }

    public override Task<LeaderboardResponse> GetLeaderboard(LeaderboardRequest request, ServerCallContext context) =>
        Task.FromResult(new LeaderboardResponse
        {
            Page = request.Page, Season = request.Season, Tour = request.Tour, Division = request.Division,
        });

    public override Task<LeaderboardPositionResponse> GetLeaderboardPosition(
        LeaderboardPositionRequest request, ServerCallContext context) =>
        Task.FromResult(new LeaderboardPositionResponse
        {
            Season = request.Season, Tour = request.Tour, Division = request.Division,
        });

    static LeaderboardSeasonStatus StatusOf(LeaderboardTourConfigProto tour, DateTime now) =>
        now < tour.StartDate.ToDateTime() ? LeaderboardSeasonStatus.Upcoming
        : now < tour.EndDate.ToDateTime() ? LeaderboardSeasonStatus.Active
        : LeaderboardSeasonStatus.Finished;
}
