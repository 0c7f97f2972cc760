using Cindermoor.Interop;
using Orrery.Meta;
using RewardData = Orrery.UI.RewardScreen.RewardData;

namespace Orrery.UI;

/// <summary>Merges rewards of one kind, so that gold is shown once with its sum.</summary>
public static class RewardStacking
{
    /// <summary>Cards, passes and skins stay separate and come first; countable rewards follow by kind.</summary>
    public static List<RewardData> StackRewards(IReadOnlyList<RewardData> rewards)
    {
        var result = new List<RewardData>();
        OrderedDictionary<CurrencyType, int> currencies = [];
        OrderedDictionary<int, int> shards = [],
            packs = [],
            ingredients = [],
            elixirs = [];
        var tokens = TokenValue.Zero;
        foreach (var data in rewards)
        {
            var reward = data.reward;
            switch (reward.RewardTypeCase)
            {
                case RewardProto.RewardTypeOneofCase.CardReward or RewardProto.RewardTypeOneofCase.PbpReward or RewardProto.RewardTypeOneofCase.SkinReward:
                    result.Add(data);
                    break;
                case RewardProto.RewardTypeOneofCase.CurrencyReward:
                    Add(currencies, reward.CurrencyReward.Type, reward.CurrencyReward.Amount);
                    break;
                case RewardProto.RewardTypeOneofCase.CardFragmentReward:
                    Add(shards, reward.CardFragmentReward.TypeId, reward.CardFragmentReward.FragmentCount);
                    break;
                case RewardProto.RewardTypeOneofCase.TokenReward:
                    tokens += new TokenValue(reward.TokenReward.Amount);
                    break;
                case RewardProto.RewardTypeOneofCase.PackReward:
                    foreach (var (id, count) in Metagame.rewards.Unpack(reward.PackReward.PackId))
                        Add(packs, id, count);
                    break;
                case RewardProto.RewardTypeOneofCase.IngredientReward:
                    Add(ingredients, reward.IngredientReward.IngredientId, reward.IngredientReward.Amount);
                    break;
                case RewardProto.RewardTypeOneofCase.ElixirReward:
                    Add(elixirs, reward.ElixirReward.ElixirId, reward.ElixirReward.Amount);
                    break;
            }
        }
        Append(
            currencies,
            static (type, amount) =>
                new RewardProto
                {
                    CurrencyReward = new() { Type = type, Amount = amount },
                }
        );
        Append(
            shards,
            static (type, count) =>
                new RewardProto
                {
                    CardFragmentReward = new() { TypeId = type, FragmentCount = count },
                }
        );
        if (tokens > 0)
            result.Add(new RewardData(new RewardProto { TokenReward = new() { Amount = tokens.Serialize() } }));
        foreach (var (id, count) in packs)
            result.Add(
                new RewardData(new RewardProto { PackReward = new() { PackId = id } }, new RewardScreen.AdditionalRewardParams(isNftRelated: true, count))
            );
        Append(
            ingredients,
            static (id, amount) =>
                new RewardProto
                {
                    IngredientReward = new() { IngredientId = id, Amount = amount },
                }
        );
        Append(
            elixirs,
            static (id, amount) =>
                new RewardProto
                {
                    ElixirReward = new() { ElixirId = id, Amount = amount },
                }
        );
        return result;

        void Append<T>(OrderedDictionary<T, int> sums, Func<T, int, RewardProto> make)
            where T : notnull
        {
            foreach (var (kind, sum) in sums)
                result.Add(new RewardData(make(kind, sum)));
        }
    }

    static void Add<T>(OrderedDictionary<T, int> sums, T kind, int amount)
        where T : notnull => sums[kind] = sums.GetValueOrDefault(kind) + amount;
}
