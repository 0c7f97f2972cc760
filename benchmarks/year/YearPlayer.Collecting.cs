using Backend.Rules;
using Cindermoor.Interop;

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
        var news = new AnnountcementsService.AnnountcementsServiceClient(calls);
        foreach (var announcement in (await news.GetAnnouncementsAsync(empty)).Announcements)
        foreach (var button in announcement.Buttons.Where(button => button.Type == AnnouncementButtonType.Collect))
            if (
                await TryAsync(async () =>
                    await news.ClaimAnnouncementAsync(new ClaimAnnouncementRequest { AnnouncementId = announcement.Id, ButtonId = button.ButtonId })
                )
            )
                Meet(Config.Server.AnnouncementRewards.First(row => row.AnnouncementId == announcement.Id).RewardId);
        foreach (var voucher in State.OffChainVouchers.Where(voucher => !voucher.Claimed).ToList())
            await new TokenService.TokenServiceClient(calls).ClaimOffChainVouchersAsync(
                new ClaimOffChainVouchersRequest { TransactionId = voucher.TransactionId }
            );
    }

    async Task CollectBoardsAsync()
    {
        var quests = new QuestsService.QuestsServiceClient(calls);
        foreach (var screen in Config.Tables.Quests.NoviceTasks.Where(task => task.TaskType == NoviceTaskType.GoToScreen))
            await quests.UpdateNoviceQuestAsync(new NoviceTaskCompletionRequest { TaskType = screen.TaskType, Condition = screen.Condition });
        foreach (var board in State.Quests.ToList())
        foreach (var point in board.Points.Where(point => !point.Taken).ToList())
        {
            var request = new ClaimQuestRewardRequest
            {
                Type = board.Type,
                Season = board.Season,
                Tour = board.Tour,
                PointsToTake = { point.PointId },
            };
            purse.Source = $"{board.Type}";
            int reward = QuestBoards.RewardOf(board, point.PointId, Config);
            if (await TryAsync(async () => await quests.ClaimQuestRewardAsync(request)))
                Meet(reward);
        }
    }

    async Task CollectToursAsync()
    {
        var board = new LeaderboardService.LeaderboardServiceClient(calls);
        foreach (var tour in (await board.GetLeaderboardStatusAsync(new LeaderboardStatusRequest())).Tours)
        {
            if (tour.Participated)
                diary.Meet("Division", tour.Division);
            if (tour is { Status: LeaderboardSeasonStatus.Active, Participated: false })
                await JoinBestDivisionAsync(board, tour);
            if (!tour.CanTakeRewards)
                continue;
            var answer = await board.GetLeaderboardRewardsAsync(new LeaderboardRewardsRequest { Season = tour.Season, Tour = tour.Tour });
            int place = answer.Rewards[0].Position.MyRow.Position;
            foreach (
                var row in Config.Tables.Leaderboard.Rewards.Where(row =>
                    row.Season == tour.Season && row.Tour == tour.Tour && row.Division == tour.Division && row.StartPlace <= place && place <= row.EndPlace
                )
            )
                Meet(row.RewardId);
        }
    }

    async Task JoinBestDivisionAsync(LeaderboardService.LeaderboardServiceClient board, LeaderboardTourInfo tour)
    {
        var fit = Config
            .Tables.Leaderboard.Divisions.Where(row => row.Season == tour.Season && row.Tour == tour.Tour)
            .LastOrDefault(row => FightersInDeck().TrueForAll(card => card.Level >= row.MinUnitLevel && card.Rarity >= row.MinUnitRarity));
        if (fit is not null)
            await TryAsync(async () =>
                await board.JoinDivisionAsync(
                    new JoinDivisionRequest
                    {
                        Season = tour.Season,
                        Tour = tour.Tour,
                        Division = fit.Division,
                    }
                )
            );
    }

    async Task CollectCastleAsync()
    {
        var castle = new CastleService.CastleServiceClient(calls);
        await TryAsync(async () => await castle.ClaimCampFireAsync(new ClaimCampFireRequest()));
        await TryAsync(async () => await castle.ClaimAllRecruitingCenterAsync(empty));
        foreach (var kind in System.Enum.GetValues<TrainingCampType>())
            await TryAsync(async () => await castle.FinishAllUnitsTrainingAsync(new FinishAllUnitsTrainingRequest { CampType = kind }));
    }

    async Task CollectExpeditionsAsync()
    {
        var service = new ExpeditionsService.ExpeditionsServiceClient(calls);
        foreach (
            var journey in (await service.GetExpeditionsAsync(empty)).Expeditions.Where(one => one.Status == Expedition.Types.ExpeditionStatus.ReadyToClaim)
        )
        {
            var answer = await service.CollectExpeditionRewardsAsync(new CollectExpeditionRewardsRequest { ExpeditionId = journey.Id });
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
        var (shop, tables) = (new ShopService.ShopServiceClient(calls), Config.Tables.Shop);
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
                    || price.Price
                        <= (decimal)(Wallet.Balance(State, CurrencyType.Gold) * (diary.HasMet("Offer", offer) ? ShareForKnownOffers : ShareForNewOffers))
                );
            // What he has had before waits until he has tried the rest.
            if (
                !isFree
                && (
                    !isCheap
                    || (
                        diary.HasMet("Offer", offer)
                        && (item.Tags == "shards" ? !WaitsForShards() : prices.Exists(price => wanted.Contains(price.PriceType)) || random.Next(10) > 0)
                    )
                )
            )
                continue;
            if (!await TryAsync(async () => await shop.BuyItemAsync(new BuyItemRequest { Sku = item.Sku, GroupId = group })))
                continue;
            diary.Meet("Offer", offer);
            Meet(item.RewardId);
        }
    }

    /// <summary>Has he the gold for some better card, and the shards for none?</summary>
    bool WaitsForShards()
    {
        var payable = FightersInDeck()
            .Concat(BestOfTheOthers())
            .Where(card => Config.NextLevel(card)?.Gold <= Wallet.Balance(State, CurrencyType.Gold))
            .ToList();
        return payable.Count > 0
            && payable.TrueForAll(card => Config.NextLevel(card)!.Shards > ShardsFor(card) + Wallet.Balance(State, CurrencyType.VeskShard));
    }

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
