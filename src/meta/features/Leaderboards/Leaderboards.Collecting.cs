using Grpc.Core;

namespace Orrery.Meta;

// Rewards of finished tours: those of a good place wait for the player's hand, the others come by themselves.
public sealed partial class Leaderboards
{
    readonly List<LeaderboardSeasonRewardStatus> pendingCollectingManualRewards = [];

    /// <summary>Tours whose rewards the player collects himself.</summary>
    public ObservableValue<List<LeaderboardSeasonRewardStatus>> uncollectedManuallyRewards { get; } = new([]);

    public async Task ProcessUncollectedRewardsAsync(CancellationToken token)
    {
        var found = new List<LeaderboardSeasonRewardStatus>();
        foreach (var tour in leaderboardStatus.Value?.Tours ?? [])
        {
            if (tour.Status != LeaderboardSeasonStatus.Finished || tour.RewardsTaken || !tour.CanTakeRewards)
                continue;
            try
            {
                if (await GetRewardedPlace(tour, token) is { } reward)
                    found.Add(reward);
                else
                    await Collect(tour, token);
            }
            catch (RpcException e) when (e.StatusCode != StatusCode.Cancelled)
            {
                // The next fetch of the status finds it again.
                Trouble.Report(e, $"The rewards of season {tour.Season}, tour {tour.Tour} could not be collected");
            }
        }
        uncollectedManuallyRewards.Value = found;
        pendingCollectingManualRewards.Clear();
    }

    /// <summary>The player has the rewards when it ends; showing them is up to the caller.</summary>
    public async Task<LeaderboardRewardsResponse> CollectLeaderboardRewardsAsync(int season, int tour, CancellationToken token)
    {
        var answer = await Server.Change(
            Server.calls.leaderboard.GetLeaderboardRewardsAsync(new LeaderboardRewardsRequest { Season = season, Tour = tour }, cancellationToken: token)
        );
        Metagame.rewards.OnRewardsReceived([.. answer.Rewards.SelectMany(reward => reward.Rewards)]);
        return answer;
    }

    /// <summary>The player's row, if he has one up to that place.</summary>
    public async Task<RowInLeaderboard?> GetPositionInSeasonDivision(
        long profileId,
        int season,
        int tour,
        int division,
        int placeSearchLimit,
        CancellationToken token
    )
    {
        var rows = (await GetLeaderboardAsync(season, tour, division, 1, token)).Rows;
        if (rows.FirstOrDefault(row => row.ProfileBase.Id == profileId) is { } own)
            return own;
        return rows.Count < placeSearchLimit ? (await GetLeaderboardPositionAsync(season, tour, division, token)).MyRow : null;
    }

    /// <summary>Takes the tour off the list.</summary>
    public void SetTourAsCollected(int season, int tour)
    {
        uncollectedManuallyRewards.Value.RemoveAll(reward => reward.season == season && reward.tour == tour);
        uncollectedManuallyRewards.Republish();
    }

    /// <summary>The player needs something else first; see <see cref="RestorePendingRewardsToCollect"/>.</summary>
    public void SetTourAsPendingToCollect(int season, int tour)
    {
        if (uncollectedManuallyRewards.Value.Find(reward => reward.season == season && reward.tour == tour) is { } pending)
            pendingCollectingManualRewards.Add(pending);
        SetTourAsCollected(season, tour);
    }

    public void RestorePendingRewardsToCollect()
    {
        uncollectedManuallyRewards.Value.AddRange(pendingCollectingManualRewards);
        pendingCollectingManualRewards.Clear();
        uncollectedManuallyRewards.Republish();
    }

    async Task<LeaderboardSeasonRewardStatus?> GetRewardedPlace(LeaderboardTourInfo tour, CancellationToken token)
    {
        if (tour.WinsNothing)
            return null;
        int lastPlace = GetBiggestPlaceWithAnyReward(tour.Season, tour.Tour, tour.Division);
        long player = Metagame.profile.data.Value!.Base.Id;
        var row = await GetPositionInSeasonDivision(player, tour.Season, tour.Tour, tour.Division, lastPlace, token);
        if (row is not { Position: >= 1, Score: > 0 } || row.Position > lastPlace)
            return null;
        return new LeaderboardSeasonRewardStatus
        {
            season = tour.Season,
            tour = tour.Tour,
            division = tour.Division,
            place = row.Position,
            score = tour.Score,
            userAvatar = row.ProfileBase.Avatar,
        };
    }

    async Task Collect(LeaderboardTourInfo tour, CancellationToken token)
    {
        await CollectLeaderboardRewardsAsync(tour.Season, tour.Tour, token);
        tour.RewardsTaken = true;
        // They say why it has brought nothing.
        Metagame.news.UpdateFromServerAsync().ForgetCall();
    }

    public sealed class LeaderboardSeasonRewardStatus
    {
        public int season,
            tour,
            division,
            place,
            score;
        public UserAvatar? userAvatar;

        /// <summary>None: ask <see cref="GetGroupedRewards"/>.</summary>
        public List<RewardGroupedDataLeaderboard>? rewards;
    }
}
