using System.Globalization;

namespace Orrery.Meta;

/// <summary>Summarizes rewards in a few lines.</summary>
public static class RewardUtils
{
    /// <summary>A line of a summary. Both texts are equal if there is no range.</summary>
    /// <param name="configs">Identifies the unit or its shards; null for other kinds.</param>
    public sealed record GroupedReward(RewardType rewardType, string valueFrom, string valueTo, Reward.Configs? configs = null);

    /// <param name="league">-1 for the player's own.</param>
    public static List<GroupedReward> GroupRewards(IEnumerable<Reward?> rewards, int league = -1)
    {
        var known = rewards.OfType<Reward>().ToArray();
        var rows = new List<GroupedReward>();
        AddRange(
            RewardType.GoldBig,
            reward => reward.isCurrency,
            (Reward.Configs configs, out int min, out int max) => configs.GetCurrenciesMinMaxSum(out min, out max, CurrencyType.Gold)
        );
        AddRange(
            RewardType.VeskShardsBig,
            reward => reward.isVeskShards,
            (Reward.Configs configs, out int min, out int max) => configs.GetVeskShardsMinMax(out min, out max)
        );
        AddRange(
            RewardType.ShardsBig,
            reward => reward.isShards,
            (Reward.Configs configs, out int min, out int max) => configs.GetShardsMinMaxSum(out min, out max)
        );
        AddTokens();
        AddUnits();
        AddLeaderShards();
        foreach (var others in known.Where(reward => !IsSummed(reward)).GroupBy(reward => reward.type).OrderBy(group => group.Key))
            Add(others.Key, others.Count(), others.Count());
        return rows;

        IEnumerable<Reward.Configs> ConfigsOf(Func<Reward, bool> isWanted) =>
            known
                .Where(isWanted)
                .Select(reward => league == -1 ? reward.GetConfigsCurrentLeague() : reward.GetConfigsForLeague(league))
                .OfType<Reward.Configs>();

        void Add(RewardType type, int from, int to, Reward.Configs? configs = null) =>
            rows.Add(new GroupedReward(type, from.ToString("#,0", CultureInfo.InvariantCulture), to.ToString("#,0", CultureInfo.InvariantCulture), configs));

        void AddRange(RewardType type, Func<Reward, bool> isWanted, GetRange getRange)
        {
            int from = 0,
                to = 0;
            foreach (var configs in ConfigsOf(isWanted))
            {
                getRange(configs, out int min, out int max);
                (from, to) = (from + min, to + max);
            }
            if (from >= 1)
                Add(type, from, to);
        }

        void AddTokens()
        {
            var sum = TokenValue.Zero;
            foreach (var configs in ConfigsOf(reward => reward.isToken || reward.isTokens))
                if (configs.tokens is { } tokens)
                    sum += TokenValue.Deserialize(tokens.Amount);
            string text = sum.ToEther().ToString();
            if (sum != 0)
                rows.Add(new GroupedReward(RewardType.CmToken, text, text));
        }

        void AddUnits()
        {
            foreach (var unit in ConfigsOf(reward => reward.isSpecialUnit).GroupBy(configs => configs.cards is [var card, ..] ? card.typeId : 0))
                if (unit.Key != 0)
                    Add(RewardType.ChestLeader4, unit.Count(), unit.Count(), unit.First());
        }

        void AddLeaderShards()
        {
            foreach (var unit in ConfigsOf(reward => reward.isSpecialShards).GroupBy(configs => configs.shards is [var row, ..] ? row.TypeId : 0))
                if (unit.Key != 0)
                    Add(RewardType.ChestLeader3, unit.Sum(configs => configs.shards[0].Min), unit.Sum(configs => configs.shards[0].Max), unit.First());
        }
    }

    delegate void GetRange(Reward.Configs configs, out int min, out int max);

    static bool IsSummed(Reward reward) =>
        reward.isCurrency || reward.isVeskShards || reward.isShards || reward.isToken || reward.isTokens || reward.isSpecialUnit || reward.isSpecialShards;
}
