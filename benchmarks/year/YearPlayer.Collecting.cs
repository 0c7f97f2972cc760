using Backend.Rules;
using Cindermoor.Interop;
using Orrery.Meta;
using Card = Cindermoor.Interop.Card;
using Wallet = Backend.Rules.Wallet;

namespace Orrery.Benchmarks.Year;

// What is there to be taken, and what he buys.
sealed partial class YearPlayer
{
    /// <summary>Of his gold. The rest is for his cards.</summary>
    const double ShareForNewOffers = 0.5,
        ShareForKnownOffers = 0.2;

    async Task CollectAsync()
    {
        await CollectBoardsAsync();
        purse.Source = "tours";
        await CollectToursAsync();
        purse.Source = "castle";
        await CollectCastleAsync();
        purse.Source = "expeditions";
        await CollectExpeditionsAsync();
        purse.Source = "news and vouchers";
        foreach (var announcement in Metagame.news.announcements.Value!.Select(news => news.data).ToList())
        foreach (var button in announcement.Buttons.Where(button => button.Type == AnnouncementButtonType.Collect).ToList())
            if (await TryAsync(() => Metagame.news.ClaimAnnouncement(announcement.Id, button.ButtonId)))
                Meet(Config.Server.AnnouncementRewards.First(row => row.AnnouncementId == announcement.Id).RewardId);
        foreach (var voucher in Metagame.tokens.allVouchers.Value!.Where(voucher => !voucher.Claimed && !voucher.IsWithdraw).ToList())
            await TryAsync(() => Metagame.tokens.ClaimOffChainVouchers(voucher));
    }

    async Task CollectBoardsAsync()
    {
        var quests = Metagame.quests;
        foreach (var task in quests.newbiesBoard.tasks.Where(task => !task.Completed).ToList())
            if (quests.newbiesBoard.GetNewbiesBoardTaskConfig(task.ConfigTaskId, out var wanted) && wanted!.TaskType == NoviceTaskType.GoToScreen)
                await quests.newbiesBoard.UpdateNewbiesBoardQuest(wanted, NewbiesBoard.LoadingType.None);
        foreach (var board in State.Quests.ToList())
        foreach (var point in board.Points.Where(point => !point.Taken).ToList())
        {
            purse.Source = $"{board.Type}";
            if (QuestBoards.FindReward(board, point.PointId, Config.Tables.Quests) is { } reward && await TryAsync(() => ClaimAsync(board, point.PointId)))
                Meet(reward);
        }
    }

    static Task<IReadOnlyList<RewardProto>> ClaimAsync(QuestState board, int point)
    {
        var quests = Metagame.quests;
        return board.Type switch
        {
            QuestType.TrophyRoad => quests.trophyRoad.ClaimReward(point),
            QuestType.BattlePass => quests.battlePass.GetSeason(board.Season, board.Tour)!.ClaimReward(point),
            QuestType.Marathon => quests.marathon.seasons.First(season => season.id == board.Season).ClaimReward(point),
            QuestType.Novice => quests.newbiesBoard.ClaimReward(point, NewbiesBoard.LoadingType.None),
            _ => throw new InvalidOperationException($"{board.Type} has a reward to claim."),
        };
    }

    async Task CollectToursAsync()
    {
        var board = Metagame.leaderboards;
        foreach (var prize in board.uncollectedManuallyRewards.Value.ToList())
        {
            foreach (
                var row in Config.Tables.Leaderboard.Rewards.Where(row =>
                    (row.Season, row.Tour, row.Division) == (prize.season, prize.tour, prize.division)
                    && row.StartPlace <= prize.place
                    && prize.place <= row.EndPlace
                )
            )
                Meet(row.RewardId);
            await board.CollectLeaderboardRewardsAsync(prize.season, prize.tour, default);
            board.SetTourAsCollected(prize.season, prize.tour);
        }
    }

    /// <summary>Where most of his fighters count. He still has the choice after a tour's first duels, which have put him into the lowest division.</summary>
    async Task ChooseDivisionAsync()
    {
        var board = Metagame.leaderboards;
        await board.UpdateLeaderboardStatus();
        if (board.GetActiveTour() is not { } tour)
            return;
        if (!tour.IsDivisionChosen && board.FindBestDivision() is { } best && best.Division > Math.Max(1, tour.Division))
            if (!await TryAsync(() => board.JoinDivisionAsync(best.Division, default)))
                Faults.Add($"On day {diary.Today + 1} he fights in division {tour.Division} with cards for division {best.Division}");
        if (board.GetActiveDivision() is > 0 and var own)
            diary.Meet("Division", own);
    }

    static async Task CollectCastleAsync()
    {
        await TryAsync(() => Metagame.castles.ClaimCampFire(default));
        await TryAsync(() => Metagame.castles.ClaimAllRecruitingCenter(default));
        foreach (var kind in System.Enum.GetValues<TrainingCampType>().Where(Metagame.castles.HasAnyFinishedUnit))
            await TryAsync(() => Metagame.castles.FinishAllTraining(kind, default));
    }

    async Task CollectExpeditionsAsync()
    {
        foreach (
            var journey in Metagame.expeditions.currentExpeditions.Value!.Where(one => one.Status == Expedition.Types.ExpeditionStatus.ReadyToClaim).ToList()
        )
        {
            var team = journey.Units.Select(unit => State.Cards.First(card => card.Id == unit.UnitId).Rarity).ToList();
            var answer = await Metagame.expeditions.CollectExpeditionRewards(journey.Id);
            journeys.Count(journey, answer.Rewards, team);
            if (answer.Rewards.Count == 0)
                continue;
            var kind = Config.Tables.Expeditions.Expeditions.First(row => row.ExpeditionId == journey.IdConfig);
            Meet(kind.RewardId);
            Meet(kind.AdditionalRewardId);
        }
    }

    async Task ShopAsync()
    {
        purse.Source = "shop";
        var (shop, tables) = (Metagame.shop, Config.Tables.Shop);
        var wanted = tables
            .Prices.Where(price => !diary.HasMet("Offer", $"{price.Sku} at price {price.GroupId}"))
            .Select(price => price.PriceType)
            .Where(type => type != PriceType.Gold)
            .ToHashSet();
        foreach (var item in tables.Items.ToList())
        foreach (int group in tables.Prices.Where(price => price.Sku == item.Sku).Select(price => price.GroupId).Distinct().ToList())
        {
            string offer = $"{item.Sku} at price {group}";
            var prices = tables.Prices.Where(price => price.Sku == item.Sku && price.GroupId == group).ToList();
            bool isFree = prices.TrueForAll(price => price.Price <= 0m),
                isCheap = prices.TrueForAll(price =>
                    price.PriceType != PriceType.Gold
                    || price.Price <= (decimal)(Gold * (diary.HasMet("Offer", offer) ? ShareForKnownOffers : ShareForNewOffers))
                );
            // What he has had before waits until he has tried the rest.
            if (
                !isFree
                && !BringsALevel(item.RewardId, prices)
                && (
                    !isCheap
                    || (isSaving && item.Tags != "shards" && prices.Exists(price => price.PriceType == PriceType.Gold))
                    || (
                        diary.HasMet("Offer", offer)
                        && (prices.Exists(price => wanted.Contains(price.PriceType)) || (item.Tags == "shards" ? !WaitsForShards() : random.Next(10) > 0))
                    )
                )
            )
                continue;
            if (
                shop.GetAvailableShopItems().Find(shown => shown.sku == item.Sku && shown.groupId == group) is not { } onSale
                || !onSale.HasEnoughFundsForItem()
            )
                continue;
            if (!await TryAsync(() => shop.BuyItemAsync(onSale)))
                continue;
            diary.Meet("Offer", offer);
            Meet(item.RewardId);
        }
    }

    /// <summary>Has he the gold for some better card, and the shards for none?</summary>
    bool WaitsForShards() => CanRaiseWith(Gold, vesk: int.MaxValue) && !CanRaiseWith(Gold, Vesk);

    /// <summary>Vesk shards fit every card: does it take only the offer's to raise one today?</summary>
    bool BringsALevel(int reward, List<ShopPriceConfigProto> prices)
    {
        int vesk = Config
            .Tables.Rewards.ContentCurrency.Where(row =>
                row.RewardId == reward && row.CurrencyType == CurrencyType.VeskShard && row.League == State.Profile.League
            )
            .Sum(row => row.Min);
        decimal price = prices.Where(price => price.PriceType == PriceType.Gold).Sum(price => (decimal)price.Price);
        return vesk > 0 && WaitsForShards() && CanRaiseWith(Gold - price, Vesk + vesk);
    }

    bool CanRaiseWith(decimal gold, int vesk) =>
        CardsToRaise().Any(card => Config.NextLevel(card)!.Gold <= gold && Config.NextLevel(card)!.Shards - ShardsFor(card) <= vesk);

    int ShardsFor(Card card) => State.Shards.FirstOrDefault(shard => shard.TypeId == Config.Unit(card.UnitId)!.TypeId)?.Amount ?? 0;

    void Meet(int reward)
    {
        var tables = Config.Tables.Rewards;
        if (tables.Rewards.FirstOrDefault(row => row.Id == reward) is not { } row)
            return;
        diary.Meet("Reward", row.RewardType);
        foreach (int inside in tables.ContentPacks.Where(pack => pack.RewardId == reward).Select(pack => pack.PackId))
            Meet(inside);
    }
}
