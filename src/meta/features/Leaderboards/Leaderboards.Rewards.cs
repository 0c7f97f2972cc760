namespace Orrery.Meta;

// Rewards by rank, grouped so that they fit on the screen.
public sealed partial class Leaderboards
{
    // PERF: the list of divisions asks for its totals at each redraw.
    readonly Dictionary<SeasonTourDivisionId, List<RewardGroupedDataLeaderboard>> totalDivisionRewardsCache = [];

    public List<LeaderboardRewardConfigProto> GetDivisionRewards(int season, int tour, int division) =>
        [.. (ServerConfigs.leaderboard?.Rewards ?? []).Where(row => row.Season == season && row.Tour == tour && row.Division == division)];

    /// <summary>0 if no rank has a reward.</summary>
    public int GetBiggestPlaceWithAnyReward(int season, int tour, int division) =>
        GetDivisionRewards(season, tour, division).Select(row => row.EndPlace).DefaultIfEmpty().Max();

    public List<LeaderboardRewardConfigProto> GetAchievedRewards(int season, int tour, int division, int place) =>
        GetDivisionRewards(season, tour, division).FindAll(row => row.StartPlace <= place && place <= row.EndPlace);

    /// <summary>Points that the player lacks for the next better reward; 0 if there is none, or if its rank isn't on the first page.</summary>
    /// <param name="first">The division's first page.</param>
    public int GetPointsToNextReward(LeaderboardResponse first, RowInLeaderboard? own)
    {
        int place = GetDivisionRewards(first.Season, first.Tour, first.Division)
            .Select(row => row.EndPlace)
            .Where(end => end < (own?.Position ?? int.MaxValue))
            .DefaultIfEmpty()
            .Max();
        return place > 0 && place <= first.Rows.Count ? first.Rows[place - 1].Score + 1 - (own?.Score ?? 0) : 0;
    }

    /// <summary>The rewards of one rank.</summary>
    public List<RewardGroupedDataLeaderboard> GetGroupedRewards(int season, int tour, int division, int place) =>
        GroupRewards(GetAchievedRewards(season, tour, division, place), multiplyPlacesRange: false);

    /// <summary>The division's rewards for all ranks together. The list is cached: don't change it.</summary>
    public List<RewardGroupedDataLeaderboard> GetDivisionTotalRewards(int season, int tour, int division)
    {
        var key = new SeasonTourDivisionId(season, division, tour);
        if (!totalDivisionRewardsCache.TryGetValue(key, out var total))
            totalDivisionRewardsCache[key] = total = GroupRewards(GetDivisionRewards(season, tour, division), multiplyPlacesRange: true);
        return total;
    }

    /// <summary>How many kinds of rewards the division has.</summary>
    public int GetMaxAmountRewardsForPlaceInDivision(int season, int tour, int division) => GetDivisionTotalRewards(season, tour, division).Count;

    public List<RewardGroupedDataLeaderboard>? GetCurrentDivisionTotalRewards() =>
        GetDivisionConfigForCurrentTour() is { } config ? GetDivisionTotalRewards(config.Season, config.Tour, config.Division) : null;

    /// <summary>Adds up rewards of the same kind, in their sort order. Packs within packs stay closed.</summary>
    /// <param name="multiplyPlacesRange">Each row counts once for each of its ranks.</param>
    public List<RewardGroupedDataLeaderboard> GroupRewards(IEnumerable<LeaderboardRewardConfigProto> rewardsToGroup, bool multiplyPlacesRange)
    {
        var collected = rewardsToGroup
            .SelectMany(row => GetContent(row.RewardId, multiplyPlacesRange ? row.EndPlace - row.StartPlace + 1 : 1))
            .ToLookup(reward => reward.isPack);
        var packs = collected[true].GroupBy(reward => reward.id).Select(same => CreateGroup(same.First(), 0));
        var kinds = collected[false].GroupBy(reward => reward.type).Select(same => CreateGroup(same.First(), same.Sum(reward => reward.amount)));
        return [.. packs.Concat(kinds).OrderBy(group => group.sortOrder)];
    }

    /// <summary>Clears the cache and makes subscribers draw the tours again.</summary>
    public void OnConfigsChanged()
    {
        totalDivisionRewardsCache.Clear();
        leaderboardStatus.Republish();
    }

    static IEnumerable<Reward> GetContent(int rewardId, int times)
    {
        if (Metagame.rewards.GetReward(rewardId) is not { } reward)
            return [];
        if (!reward.isPack)
            return [reward.Copy(Math.Max(1, reward.amount) * times)];
        if (reward.GetConfigsCurrentLeague() is not { } content)
            return [];
        if (content.packs.Count > 0)
            return content
                .packs.SelectMany(pack => pack.packs)
                .Select(entry => Metagame.rewards.GetReward(entry.Key)?.Copy(entry.Value * times))
                .OfType<Reward>();
        var converted = new List<Reward>();
        content.ConvertToRewards(rewardId, converted);
        converted.ForEach(part => part.amount *= times);
        return converted;
    }

    static RewardGroupedDataLeaderboard CreateGroup(Reward reward, int amount)
    {
        var config = RewardsConfig.instance;
        int sortOrder =
            config.GetPackRewardDescription(reward.id, out var pack) ? pack.sortOrder
            : config.GetNonNFTPackRewardDescription(reward.id, out var plainPack) ? plainPack.sortOrder
            : config.GetLeaderboardRewardDescription(reward.type, reward.isUnit, out var kind) ? kind.sortOrder
            : 0;
        return new RewardGroupedDataLeaderboard(reward, amount, sortOrder);
    }

    public readonly record struct RewardGroupedDataLeaderboard(Reward reward, int amount, int sortOrder);

    readonly record struct SeasonTourDivisionId(int Season, int Division, int Tour);
}
