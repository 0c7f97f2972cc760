namespace Orrery.Meta;

// Which places earn what, as few enough things to show side by side.
public sealed partial class Leaderboards
{
    // PERF: the list of divisions asks for its totals at each redraw.
    readonly Dictionary<SeasonTourDivisionId, List<RewardGroupedDataLeaderboard>> totalDivisionRewardsCache = [];

    public List<LeaderboardRewardConfigProto> GetDivisionRewards(int season, int tour, int division) =>
        [.. (ServerConfigs.leaderboard?.Rewards ?? []).Where(row => row.Season == season && row.Tour == tour && row.Division == division)];

    /// <summary>0 when no place earns anything.</summary>
    public int GetBiggestPlaceWithAnyReward(int season, int tour, int division) =>
        GetDivisionRewards(season, tour, division).Select(row => row.EndPlace).DefaultIfEmpty().Max();

    public List<LeaderboardRewardConfigProto> GetAchievedRewards(int season, int tour, int division, int place) =>
        GetDivisionRewards(season, tour, division).FindAll(row => row.StartPlace <= place && place <= row.EndPlace);

    /// <summary>What a player lacks to pass the last one who earns more than he; 0 when nobody does, or when that one is on another page.</summary>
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

    /// <summary>What one place earns.</summary>
    public List<RewardGroupedDataLeaderboard> GetGroupedRewards(int season, int tour, int division, int place) =>
        GroupRewards(GetAchievedRewards(season, tour, division, place), multiplyPlacesRange: false);

    /// <summary>What the division hands out over all its places. The same list at each call; don't change it.</summary>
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

    /// <summary>Adds up what is of one kind. Packs that hold packs stay whole and stand first.</summary>
    /// <param name="multiplyPlacesRange">Each row counts once for each of its places.</param>
    public List<RewardGroupedDataLeaderboard> GroupRewards(IEnumerable<LeaderboardRewardConfigProto> rewardsToGroup, bool multiplyPlacesRange)
    {
        var collected = rewardsToGroup
            .SelectMany(row => Open(row.RewardId, multiplyPlacesRange ? row.EndPlace - row.StartPlace + 1 : 1))
            .ToLookup(reward => reward.isPack);
        var packs = collected[true].GroupBy(reward => reward.id).Select(same => Grouped(same.First(), 0));
        var kinds = collected[false].GroupBy(reward => reward.type).Select(same => Grouped(same.First(), same.Sum(reward => reward.amount)));
        return [.. packs.Concat(kinds).OrderBy(group => group.sortOrder)];
    }

    /// <summary>The configuration is a new one; who shows the tours draws them again.</summary>
    public void OnConfigsChanged()
    {
        totalDivisionRewardsCache.Clear();
        leaderboardStatus.Republish();
    }

    static IEnumerable<Reward> Open(int rewardId, int times)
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

    static RewardGroupedDataLeaderboard Grouped(Reward reward, int amount)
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
