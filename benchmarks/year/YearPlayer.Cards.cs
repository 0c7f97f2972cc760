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
        // The next one when its shards or the gold are missing.
        for (bool hasRisen = true; hasRisen; )
        {
            hasRisen = false;
            foreach (var card in CardsToRaise())
            {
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
        var next = CardsToRaise().MinBy(card => Config.NextLevel(card)!.Gold);
        return next is null
            ? "none has a next level"
            : $"the cheapest asks for {Config.NextLevel(next)!.Gold} of {Gold} gold and {Config.NextLevel(next)!.Shards} of {ShardsFor(next)} shards and {Vesk} vesk shards";
    }

    /// <summary>His deck, then the best of the other fighters: who has no better use for his gold brings them up. The weakest first.</summary>
    IEnumerable<Card> CardsToRaise() =>
        FightersInDeck()
            .OrderBy(card => card.Level)
            .Concat(SpareCards().Where(CanRise).DistinctBy(card => card.UnitId % 1000).OrderBy(card => card.Level))
            .Where(CanRise);

    bool CanRise(Card card) => Config.NextLevel(card) is not null;

    /// <summary>The rarest first: his deck is made of them. While tokens are missing there he saves them, and merges no others.</summary>
    async Task MergeAsync()
    {
        foreach (var step in Config.Tables.RankUp.Rarities.Reverse())
        foreach (var same in State.Cards.Where(card => card.Rarity == step.FromRarity && IsAtHome(card)).GroupBy(card => card.UnitId).ToList())
        {
            var cards = same.OrderByDescending(card => card.Level).Take(step.Amount).ToList();
            if (cards.Count < step.Amount || Config.Unit(same.Key)!.Type != UnitType.Unit)
                continue;
            if (!await TryAsync(async () => await Metagame.rankUp.PerformRankUp([.. cards.Select(card => Metagame.inventory.GetCard(card.Id)!)])))
                return;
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
        foreach (var card in SpareCards().Where(card => CanRise(card) && card.Level < Metagame.castles.GetMaxTrainingLevel(kind)))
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
