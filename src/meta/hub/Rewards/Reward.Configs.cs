namespace Orrery.Meta;

public sealed partial class Reward
{
    /// <summary>A reward's possible content in one league. Ranges of missing kinds are 0 to 0.</summary>
    public sealed class Configs
    {
        public IReadOnlyList<RewardCurrencyConfigProto> currencies { get; init; } = [];
        public IReadOnlyList<RewardCardShardConfigProto> shards { get; init; } = [];
        public IReadOnlyList<CardConfig> cards { get; init; } = [];
        public RewardTokenConfigProto? tokens { get; init; }
        public RewardPbpConfigProto? premiumBp { get; init; }
        public IReadOnlyList<PackConfig> packs { get; init; } = [];
        public IReadOnlyList<RewardIngredientConfigProto> ingredients { get; init; } = [];
        public IReadOnlyList<ElixirDropConfig> elixirs { get; init; } = [];

        /// <summary>The total range if all rows are drawn.</summary>
        public void GetCurrenciesMinMaxSum(out int min, out int max, CurrencyType currencyType)
        {
            var rows = currencies.Where(row => row.CurrencyType == currencyType).ToArray();
            (min, max) = (rows.Sum(row => row.Min), rows.Sum(row => row.Max));
        }

        /// <summary>The range if one row is drawn.</summary>
        public void GetCurrenciesMinMax(out int min, out int max, CurrencyType currencyType)
        {
            var rows = currencies.Where(row => row.CurrencyType == currencyType).ToArray();
            (min, max) = rows.Length == 0 ? (0, 0) : (rows.Min(row => row.Min), rows.Max(row => row.Max));
        }

        public void GetVeskShardsMinMax(out int min, out int max) => GetCurrenciesMinMax(out min, out max, CurrencyType.VeskShard);

        /// <inheritdoc cref="GetCurrenciesMinMaxSum"/>
        public void GetShardsMinMaxSum(out int min, out int max) => (min, max) = (shards.Sum(row => row.Min), shards.Sum(row => row.Max));

        /// <inheritdoc cref="GetCurrenciesMinMax"/>
        public void GetShardsMinMax(out int min, out int max) =>
            (min, max) = shards.Count == 0 ? (0, 0) : (shards.Min(row => row.Min), shards.Max(row => row.Max));

        /// <summary>How many kinds of units get shards.</summary>
        public void GetShardsUnitsMinMax(out int min, out int max) => (min, max) = shards.Count == 0 ? (0, 0) : (shards[^1].MinUnits, shards[^1].MaxUnits);

        /// <summary>Adds each kind of content as a separate reward with its average amount.</summary>
        public void ConvertToRewards(int rewardId, List<Reward> rewards)
        {
            if (currencies.Count > 0 && TypeOf(currencies[0].CurrencyType) is { } type)
                rewards.Add(new Reward(rewardId, type, (currencies[0].Min + currencies[0].Max) / 2));
            rewards.AddRange(shards.Select(row => new Reward(rewardId, RewardType.ShardsMedium, (row.Min + row.Max) / 2)));
            if (tokens is not null)
                rewards.Add(new Reward(rewardId, RewardType.CmToken, (int)(decimal)TokenValue.Deserialize(tokens.Amount).ToEther()));
            if (cards.Count > 0)
                rewards.Add(new Reward(rewardId, RewardType.UnitChestMedium, cards.Sum(card => card.quantity)));
        }

        /// <summary>The kinds of content, without amounts.</summary>
        public List<RewardProto> ConvertToExpeditionRewardsInfo()
        {
            var kinds = ingredients.Select(row => new RewardProto { IngredientReward = new() { IngredientId = row.IngredientId } }).ToList();
            if (currencies.Count > 0)
                kinds.Add(new RewardProto { CurrencyReward = new() { Type = currencies[0].CurrencyType } });
            kinds.AddRange(shards.Select(row => new RewardProto { CardFragmentReward = new() { TypeId = row.TypeId } }));
            kinds.AddRange(elixirs.Select(drop => new RewardProto { ElixirReward = new() { ElixirId = drop.elixirId } }));
            return kinds;
        }

        internal Configs With(
            IReadOnlyList<RewardCurrencyConfigProto> ownCurrencies,
            IReadOnlyList<RewardCardShardConfigProto> ownShards,
            IReadOnlyList<CardConfig> ownCards
        ) =>
            new()
            {
                currencies = ownCurrencies,
                shards = ownShards,
                cards = ownCards,
                tokens = tokens,
                premiumBp = premiumBp,
                packs = packs,
                ingredients = ingredients,
                elixirs = elixirs,
            };

        static RewardType? TypeOf(CurrencyType currency) =>
            currency switch
            {
                CurrencyType.VeskShard => RewardType.VeskShardsMedium,
                CurrencyType.Gold => RewardType.GoldMedium,
                _ => null,
            };
    }
}
