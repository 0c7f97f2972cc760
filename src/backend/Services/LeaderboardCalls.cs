using Backend.Configuration;
using Cindermoor.Interop;
using Grpc.Core;

namespace Backend.Services;

internal sealed class LeaderboardCalls(CurrentConfig config) : LeaderboardService.LeaderboardServiceBase
{
    /// <summary>Nobody has taken part in a tour before ranked battles are served, so there is nothing to collect either.</summary>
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

    private static LeaderboardSeasonStatus StatusOf(LeaderboardTourConfigProto tour, DateTime now) =>
        now < tour.StartDate.ToDateTime() ? LeaderboardSeasonStatus.Upcoming
        : now < tour.EndDate.ToDateTime() ? LeaderboardSeasonStatus.Active
        : LeaderboardSeasonStatus.Finished;
}
