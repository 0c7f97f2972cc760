namespace Orrery.Meta;

public sealed class BattlePassSeason : QuestSeason
{
    BattlePassSeason(BattlePassTourConfigProto config)
        : base(config.Season, config.StartDate.ToDateTime(), config.EndDate.ToDateTime())
    {
        tour = config.Tour;
        levels = CreateLevelsForSeason(config.Season, config.Tour);
        premiumRewards = RewardUtils.GroupRewards(levels.Select(level => level.premiumQuestPointReward.reward));
    }

    public int tour { get; }

    /// <summary>From the lowest score to the highest.</summary>
    public BattlePassLevel[] levels { get; }

    /// <summary>All levels are reached: more points bring nothing.</summary>
    public bool isFull => levels.Length > 0 && score >= levels[^1].score;

    /// <summary>All rewards of the premium pass.</summary>
    public List<RewardUtils.GroupedReward> premiumRewards { get; }

    public static BattlePassSeason Create(BattlePassTourConfigProto config) => new(config);

    /// <summary>Adjacent free and premium points with the same score form one level.</summary>
    public static BattlePassLevel[] CreateLevelsForSeason(int season, int tour)
    {
        var points = (ServerConfigs.quests?.BattlePassPoints ?? []).Where(row => row.Season == season && row.Tour == tour).OrderBy(row => row.Score).ToArray();
        var levels = new List<BattlePassLevel>();
        for (int i = 0; i < points.Length; i++)
        {
            var (free, premium) = SplitByPremium(points[i], QuestPointReward.empty);
            if (i + 1 < points.Length && points[i + 1] is var next && next.Score == points[i].Score && next.IsPremium != points[i].IsPremium)
            {
                (free, premium) = SplitByPremium(points[i], RewardOf(next));
                i++;
            }
            levels.Add(new BattlePassLevel(levels.Count + 1, points[i].Score, free, premium));
        }
        return [.. levels];
    }

    public Task<IReadOnlyList<RewardProto>> ClaimReward(int questPointId) => ClaimRewardInternal(questPointId, QuestType.BattlePass);

    public Task<IReadOnlyList<RewardProto>> ClaimAllAvailableRewards(int[] questPointIds) => ClaimRewardInternal(questPointIds, QuestType.BattlePass);

    /// <summary>The highest level reached; all zero before the first.</summary>
    public BattlePassLevel GetCurrentLevel() =>
        levels.Where(level => level.score > 0 && level.score <= score).OrderByDescending(level => level.score).FirstOrDefault();

    /// <summary>0 after the last level.</summary>
    public int GetNextClosestLevelScore() => GetNextClosestLevelScore(score);

    /// <inheritdoc cref="GetNextClosestLevelScore()"/>
    public int GetNextClosestLevelScore(int fromScore) => levels.Where(level => level.score > fromScore).Select(level => level.score).DefaultIfEmpty().Min();

    /// <summary>The first uncollected reward, premium before free; empty if there is none.</summary>
    public QuestPointReward GetFirstAvailableReward()
    {
        foreach (var level in levels.Where(level => level.score <= score))
        {
            if (premium && IsUncollected(level.premiumQuestPointReward))
                return level.premiumQuestPointReward;
            if (IsUncollected(level.freeQuestPointReward))
                return level.freeQuestPointReward;
        }
        return QuestPointReward.empty;
    }

    /// <summary>The next level's reward for this player; may be empty.</summary>
    public QuestPointReward GetNextClosestReward()
    {
        int index = Array.FindIndex(levels, level => level.score > score);
        if (index < 0)
            return QuestPointReward.empty;
        return premium ? levels[index].premiumQuestPointReward : levels[index].freeQuestPointReward;
    }

    bool IsUncollected(QuestPointReward reward) => !reward.isEmpty && !IsCollectedReward(reward.questPointId);

    static (QuestPointReward free, QuestPointReward premium) SplitByPremium(BattlePassPointConfigProto row, QuestPointReward other) =>
        row.IsPremium ? (other, RewardOf(row)) : (RewardOf(row), other);

    static QuestPointReward RewardOf(BattlePassPointConfigProto row) => new(row.PointId, row.Score, row.RewardId);
}

/// <param name="level">1 for the first.</param>
/// <param name="score">The score that opens it.</param>
/// <param name="freeQuestPointReward">Empty if the level has none, like the other.</param>
public readonly record struct BattlePassLevel(int level, int score, QuestPointReward freeQuestPointReward, QuestPointReward premiumQuestPointReward);
