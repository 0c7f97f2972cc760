using Backend.Rules;
using Cindermoor.Interop;
using Orrery.Meta;
using Card = Cindermoor.Interop.Card;
using Wallet = Backend.Rules.Wallet;

namespace Orrery.Benchmarks.Year;

// How he makes his deck stronger, and what the others do meanwhile.
sealed partial class YearPlayer
{
    async Task ImproveCardsAsync()
    {
        purse.Source = "cards";
        await MergeAsync();
        await PutBestCardsIntoDeckAsync();
        // The weakest first; the next one when its shards or the gold are missing.
        for (bool hasRisen = true; hasRisen; )
        {
            hasRisen = false;
            foreach (var card in FightersInDeck().OrderBy(card => card.Level).Concat(BestOfTheOthers()))
            {
                if (Config.NextLevel(card) is null)
                    continue;
                if (!await TryAsync(async () => await Metagame.inventory.UpgradeCardAsync(card.Id)))
                    continue;
                Upgrades++;
                hasRisen = true;
                break;
            }
        }
    }

    public string DescribeNextLevel()
    {
        var next = FightersInDeck().Concat(BestOfTheOthers()).Where(card => Config.NextLevel(card) is not null).MinBy(card => Config.NextLevel(card)!.Gold);
        return next is null
            ? "none has a next level"
            : $"the cheapest asks for {Config.NextLevel(next)!.Gold} of {Wallet.Balance(State, CurrencyType.Gold)} gold and {Config.NextLevel(next)!.Shards} of {ShardsFor(next)} shards and {Wallet.Balance(State, CurrencyType.VeskShard)} vesk shards";
    }

    /// <summary>Who has no better use for his gold brings up the fighters that are not in his deck.</summary>
    IEnumerable<Card> BestOfTheOthers() =>
        SpareCards().Where(card => Config.NextLevel(card) is not null).DistinctBy(card => card.UnitId % 1000).OrderBy(card => card.Level);

    async Task MergeAsync()
    {
        foreach (var step in Config.Tables.RankUp.Rarities)
        foreach (var same in State.Cards.Where(card => card.Rarity == step.FromRarity && IsAtHome(card)).GroupBy(card => card.UnitId).ToList())
        {
            var cards = same.OrderByDescending(card => card.Level).Take(step.Amount).ToList();
            if (cards.Count == step.Amount && Config.Unit(same.Key)!.Type == UnitType.Unit)
                await TryAsync(async () => await Metagame.rankUp.PerformRankUp([.. cards.Select(card => Metagame.inventory.GetCard(card.Id)!)]));
        }
    }

    async Task PutBestCardsIntoDeckAsync()
    {
        var (deck, taken) = (Metagame.inventory.deck.Value!, new HashSet<int>());
        foreach (var slot in deck.slots.Where(slot => slot.config.SlotType == UnitType.Unit))
        {
            var best = State
                .Cards.Where(card =>
                    IsAtHome(card) && card.Tier == slot.config.Tier && Config.Unit(card.UnitId)!.Type == UnitType.Unit && !taken.Contains(card.UnitId % 1000)
                )
                .MaxBy(card => (Bots.PowerOf(card, Config), card.Rarity));
            if (best is null)
                continue;
            taken.Add(best.UnitId % 1000);
            slot.SetCard(Metagame.inventory.GetCard(best.Id)!);
        }
        await Metagame.inventory.StoreDecksToServerAsync();
    }

    async Task SendCardsAwayAsync()
    {
        foreach (var kind in System.Enum.GetValues<TrainingCampType>())
        foreach (var card in SpareCards().Where(card => Config.NextLevel(card) is not null))
        {
            if (!Metagame.castles.HasCampsToTrain(kind))
                break;
            await TryAsync(() => Metagame.castles.StartTraining(card.Id, kind, default));
        }

        foreach (
            var journey in Metagame.expeditions.currentExpeditions.Value!.Where(one => one.Status == Expedition.Types.ExpeditionStatus.NotStarted).ToList()
        )
        {
            diary.Meet("Expedition", journey.IdConfig);
            var team = journeys.ChooseTeam(journey, SpareCards());
            if (team.Count > 0)
                await TryAsync(() => Metagame.expeditions.StartExpedition(journey.Id, [.. team.Select(card => card.Id)]));
        }
    }

    /// <summary>The strongest first.</summary>
    List<Card> SpareCards() =>
        [
            .. State
                .Cards.Where(card =>
                    IsAtHome(card)
                    && card.Rarity != Rarity.Basic
                    && Config.Unit(card.UnitId)!.Type == UnitType.Unit
                    && !State.Decks.Any(deck => deck.Slots.Any(slot => slot.HasCard && slot.CardId == card.Id))
                )
                .OrderByDescending(card => card.Rarity),
        ];

    static bool IsAtHome(Card card) => !card.IsTraining && !card.IsInExpedition;
}
