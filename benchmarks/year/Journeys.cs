using Backend.Configuration;
using Cindermoor.Interop;
using Google.Protobuf.Collections;

namespace Orrery.Benchmarks.Year;

/// <summary>Weighs what journeys bring against the cards that they may take, all in gold.</summary>
sealed class Journeys(GameConfig config)
{
    // As the shop sells them.
    const double Shard = 10,
        Elixir = 120;

    /// <summary>Fewer tell of luck alone.</summary>
    const int FewestOfAKind = 10;

    readonly SortedDictionary<int, (int Count, double Brought, double Risked)> kinds = [];

    ExpeditionsConfigProto Tables => config.Tables.Expeditions;

    /// <summary>Whoever has the choice sends those who are likely to succeed and wouldn't be missed too much.</summary>
    /// <param name="spare">The rarest first.</param>
    public List<Card> ChooseTeam(Expedition journey, List<Card> spare) =>
        spare
            .Select(card => card.Rarity)
            .Distinct()
            .Select(most => spare.Where(card => card.Rarity <= most).Take(journey.UnitSlots).ToList())
            .OrderByDescending(team => ExpectedGain(journey, team))
            .FirstOrDefault([]);

    /// <summary>What the team has risked counts, not whom it has lost: a single card may be worth fifty journeys.</summary>
    public void Count(Expedition journey, IEnumerable<RewardProto> rewards, IEnumerable<Rarity> team)
    {
        var known = kinds.GetValueOrDefault(journey.IdConfig);
        kinds[journey.IdConfig] = (known.Count + 1, known.Brought + rewards.Sum(PriceOf), known.Risked + journey.DeathRate * team.Sum(PriceOf));
    }

    public IEnumerable<string> FindBadOnes() =>
        kinds
            .Where(kind => kind.Value.Count >= FewestOfAKind && kind.Value.Brought <= kind.Value.Risked)
            .Select(kind => $"Journey {kind.Key} risks more than it brings");

    public void Write(TextWriter output)
    {
        output.WriteLine("journeys, each in gold");
        foreach (var (kind, (count, brought, risked)) in kinds)
            output.WriteLine($"  kind {kind, 2}, {count, 3} times: brought {brought / count, 4:0}, risked {risked / count, 4:0}");
    }

    double ExpectedGain(Expedition journey, List<Card> team)
    {
        var kind = Tables.Expeditions.First(row => row.ExpeditionId == journey.IdConfig);
        var rows = team.Select(card => Tables.PowerConfigs.First(row => row.Rarity == card.Rarity)).ToList();
        double chance = Math.Min(1, rows.Sum(row => row.Power) / (double)Math.Max(1, journey.RequiredPower));
        return chance * rows.Average(row => row.RewardMultiplier) * PriceOf(kind.RewardId) - journey.DeathRate * team.Sum(card => PriceOf(card.Rarity));
    }

    double PriceOf(int reward)
    {
        var tables = config.Tables.Rewards;
        return Sum(tables.ContentCurrency, row => row.RewardId, row => (row.Min + row.Max) / 2.0)
            + Sum(tables.ContentCardShards, row => row.RewardId, row => (row.Min + row.Max) / 2.0 * Shard)
            + Sum(tables.ContentElixirs, row => row.RewardId, row => (row.AmountMin + row.AmountMax) / 2.0 * Elixir);

        double Sum<T>(RepeatedField<T> rows, Func<T, int> idOf, Func<T, double> price) => rows.Where(row => idOf(row) == reward).Sum(price);
    }

    // Ingredients count when they have become an elixir.
    double PriceOf(RewardProto reward) =>
        reward.RewardTypeCase switch
        {
            RewardProto.RewardTypeOneofCase.CurrencyReward => reward.CurrencyReward.Amount,
            RewardProto.RewardTypeOneofCase.CardFragmentReward => reward.CardFragmentReward.FragmentCount * Shard,
            RewardProto.RewardTypeOneofCase.ElixirReward => reward.ElixirReward.Amount * Elixir,
            RewardProto.RewardTypeOneofCase.CardReward => PriceOf(reward.CardReward.Card.Rarity),
            _ => 0,
        };

    /// <summary>Taverns sell one rarity. The others are worth what merges into it, or out of it.</summary>
    double PriceOf(Rarity rarity)
    {
        var sold = config.Tables.Castle.TavernDrop[0];
        double price = sold.Price.Units;
        foreach (var step in config.Tables.RankUp.Rarities)
        {
            if (step.FromRarity >= config.Unit(sold.UnitId)!.Rarity && step.ToRarity <= rarity)
                price *= step.Amount;
            if (step.FromRarity >= rarity && step.ToRarity <= config.Unit(sold.UnitId)!.Rarity)
                price /= step.Amount;
        }
        return price;
    }
}
