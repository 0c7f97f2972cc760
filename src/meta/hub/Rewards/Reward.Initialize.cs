namespace Orrery.Meta;

public sealed partial class Reward
{
    public void Initialize()
    {
        if (ServerConfigs.rewards is not { } tables)
            return;
        var leagues = ServerConfigs.leagues?.Leagues.Select(row => row.League).ToArray() ?? [];
        var currencies = tables.ContentCurrency.Where(row => row.RewardId == id).ToLookup(row => row.League);
        var shards = tables.ContentCardShards.Where(row => row.RewardId == id).ToLookup(row => row.League);
        var cards = tables.ContentCards.Where(row => row.RewardId == id).ToArray();
        var rarities = tables
            .ContentCardDropRarities.Where(row => row.Chance >= 1 && Array.Exists(cards, card => card.CardDropId == row.CardDropId))
            .ToLookup(row => row.League);
        var forAll = new Configs
        {
            ingredients = [.. tables.ContentIngredients.Where(row => row.RewardId == id)],
            elixirs = ReadElixirs(tables),
            tokens = tables.ContentTokens.FirstOrDefault(row => row.RewardId == id),
            premiumBp = tables.ContentPbp.FirstOrDefault(row => row.RewardId == id),
            packs = ReadPacks(tables),
        };

        var mentioned = currencies.Select(rows => rows.Key).Concat(shards.Select(rows => rows.Key)).Concat(rarities.Select(rows => rows.Key));
        rewardsByLeagues = leagues
            .Concat(mentioned)
            .Distinct()
            .ToDictionary(
                league => league,
                league =>
                    forAll.With(RowsOfLeague(currencies, league), RowsOfLeague(shards, league), ReadCards(tables, cards, [.. RowsOfLeague(rarities, league)]))
            );
    }

    /// <summary>The league's own rows, then those that hold for all.</summary>
    static List<T> RowsOfLeague<T>(ILookup<int, T> rows, int league) => league == 0 ? [.. rows[0]] : [.. rows[league], .. rows[0]];

    List<CardConfig> ReadCards(RewardsConfigProto tables, RewardCardConfigProto[] cards, RewardCardDropRarityConfigProto[] rarities)
    {
        var configs = new List<CardConfig>();
        if (rarities.Length == 0)
            return configs;
        foreach (var card in cards)
        {
            if (tables.ContentCardDrop.FirstOrDefault(row => row.CardDropId == card.CardDropId) is { } drop)
                configs.Add(new CardConfig(drop.TypeId, Array.FindAll(rarities, row => row.CardDropId == card.CardDropId), card.Quantity));
            else
                Log.Warning($"Reward {id} drops cards of {card.CardDropId}, which is not configured.");
        }
        return configs;
    }

    List<ElixirDropConfig> ReadElixirs(RewardsConfigProto tables) =>
        [
            .. tables
                .ContentElixirs.Where(row => row.RewardId == id)
                .SelectMany(row => tables.ContentElixirDrops.Where(drop => drop.ElixirDropId == row.ElixirDropId))
                .Select(drop => new ElixirDropConfig(drop.ElixirId))
                .Distinct(),
        ];

    List<PackConfig> ReadPacks(RewardsConfigProto tables)
    {
        var packs = new OrderedDictionary<int, int>();
        foreach (var row in tables.ContentPacks.Where(row => row.RewardId == id).OrderByDescending(row => row.PackId))
            if (!packs.TryAdd(row.PackId, row.Amount))
                Log.Warning($"Reward {id} holds the pack {row.PackId} twice; the first row counts.");
        return packs.Count > 0 ? [new PackConfig(packs)] : [];
    }
}
