using Backend.Rules;
using Cindermoor.Interop;

namespace Orrery.Benchmarks.Year;

// How he makes his deck stronger, and what the others do meanwhile.
sealed partial class YearPlayer
{
    async Task ImproveCardsAsync()
    {
        purse.Source = "cards";
        await MergeAsync();
        await PutBestCardsIntoDeckAsync();
        var inventory = new InventoryService.InventoryServiceClient(calls);
        // The weakest first; the next one when its shards or the gold are missing.
        for (bool hasRisen = true; hasRisen; )
        {
            hasRisen = false;
            foreach (var card in FightersInDeck().OrderBy(card => card.Level).Concat(BestOfTheOthers()))
            {
                if (Config.NextLevel(card) is null)
                    continue;
                if (!await TryAsync(async () => await inventory.UpgradeCardLevelAsync(new CardUpgradeLevelRequest { Id = card.Id, LevelCount = 1 })))
                    continue;
                Upgrades++;
                hasRisen = true;
                break;
            }
        }
    }

    /// <summary>Who has no better use for his gold brings up the fighters that are not in his deck.</summary>
    IEnumerable<Card> BestOfTheOthers() =>
        SpareCards().Where(card => Config.NextLevel(card) is not null).DistinctBy(card => card.UnitId % 1000).OrderBy(card => card.Level);

    async Task MergeAsync()
    {
        var service = new RankUpService.RankUpServiceClient(calls);
        foreach (var step in Config.Tables.RankUp.Rarities)
        foreach (var same in State.Cards.Where(card => card.Rarity == step.FromRarity && IsAtHome(card)).GroupBy(card => card.UnitId).ToList())
        {
            var cards = same.OrderByDescending(card => card.Level).Take(step.Amount).ToList();
            if (cards.Count == step.Amount && Config.Unit(same.Key)!.Type == UnitType.Unit)
                await TryAsync(async () => await service.RankUpAsync(new RankUpRequest { Cards = { cards.Select(card => card.Id) } }));
        }
    }

    async Task PutBestCardsIntoDeckAsync()
    {
        var deck = State.Decks[0];
        var (changes, taken) = (new Deck { Id = deck.Id }, new HashSet<int>());
        foreach (var slot in Config.Tables.Units.DeckSlots.Where(slot => slot.SlotType == UnitType.Unit))
        {
            var best = State
                .Cards.Where(card =>
                    IsAtHome(card) && card.Tier == slot.Tier && Config.Unit(card.UnitId)!.Type == UnitType.Unit && !taken.Contains(card.UnitId % 1000)
                )
                .MaxBy(card => (Bots.PowerOf(card, Config), card.Rarity));
            if (best is null)
                continue;
            taken.Add(best.UnitId % 1000);
            changes.Slots.Add(
                new Deck.Types.Slot
                {
                    SlotId = slot.SlotId,
                    CardId = best.Id,
                    HasCard = true,
                }
            );
        }
        await new InventoryService.InventoryServiceClient(calls).SetDecksAsync(new StoreDecksRequest { Decks = { changes } });
    }

    async Task SendCardsAwayAsync()
    {
        var castle = new CastleService.CastleServiceClient(calls);
        foreach (var camp in (await castle.GetTrainingCampsAsync(empty)).TrainingCamps.Where(camp => camp.Course is null))
        foreach (var card in SpareCards().Where(card => Config.NextLevel(card) is not null))
            if (
                await TryAsync(async () =>
                    await castle.TrainUnitAsync(
                        new TrainUnitRequest
                        {
                            CampId = camp.Id,
                            UnitId = card.Id,
                            Levels = 1,
                        }
                    )
                )
            )
                break;

        var service = new ExpeditionsService.ExpeditionsServiceClient(calls);
        foreach (var journey in (await service.GetExpeditionsAsync(empty)).Expeditions.Where(one => one.Status == Expedition.Types.ExpeditionStatus.NotStarted))
        {
            diary.Meet("Expedition", journey.IdConfig);
            var team = SpareCards().Take(journey.UnitSlots).ToList();
            if (team.Count > 0)
                await TryAsync(async () =>
                    await service.StartExpeditionAsync(new StartExpeditionRequest { ExpeditionId = journey.Id, UnitIds = { team.Select(card => card.Id) } })
                );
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
