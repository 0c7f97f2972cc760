using Backend.Configuration;
using Backend.Rules;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;
using Grpc.Core;

namespace Backend.Tests;

public sealed class QuestTests
{
    static readonly Empty Empty = new();

    [Fact]
    public async Task AnUpgradeCountsOnEveryBoard()
    {
        await using var backend = await TestBackend.StartAsync();
        using var player = await backend.LoginAsync();
        await player.Bulk.GetAllAsync(Empty);
        using var news = player.System.Subscribe(Empty);
        Assert.True(await news.ResponseStream.MoveNext());
        await player.Inventory.UpgradeCardLevelAsync(new CardUpgradeLevelRequest { Id = "needler", LevelCount = 1 });

        // The first task of the tour, the first day of the marathon (with the login) and the first novice task.
        Assert.Equal(60, (await Board(player, QuestType.BattlePass)).Score);
        Assert.Equal(10, (await Board(player, QuestType.Novice)).Score);
        var marathon = await Board(player, QuestType.Marathon);
        Assert.Equal(1, marathon.Score);
        Assert.All(marathon.Tasks, task => Assert.True(task.Completed));
        Assert.Equal([1], marathon.Points.Select(point => point.PointId));

        // The client hears of the boards that it doesn't count for itself.
        var updated = await news.ResponseStream.ReadAllAsync().FirstAsync(news => news.QuestsUpdated is not null, TestContext.Current.CancellationToken);
        // Whether the bounty board is one of them depends on its tasks, which are drawn.
        Assert.Equal(
            [QuestType.BattlePass, QuestType.Novice],
            updated.QuestsUpdated.Quests.Select(quest => quest.Type).Order().Where(type => type != QuestType.BountyBoard)
        );
    }

    [Fact]
    public async Task EachDayOfTheMarathonBringsNewTasks()
    {
        await using var backend = await TestBackend.StartAsync();
        using var player = await backend.LoginAsync();
        var first = await Board(player, QuestType.Marathon);
        Assert.Equal(new DateTime(2026, 1, 8), first.FinishUntil.ToDateTime());

        // An unfinished day is offered again, a finished one makes way for the next.
        backend.Clock.Advance(TimeSpan.FromDays(1));
        var again = await Board(player, QuestType.Marathon);
        Assert.Equal(first.Tasks.Select(task => task.ConfigTaskId), again.Tasks.Select(task => task.ConfigTaskId));
        Assert.Empty(first.Tasks.Select(task => task.Id).Intersect(again.Tasks.Select(task => task.Id)));

        await player.Inventory.UpgradeCardLevelAsync(new CardUpgradeLevelRequest { Id = "needler", LevelCount = 1 });
        Assert.Equal(again.FinishUntil, (await Board(player, QuestType.Marathon)).FinishUntil);
        backend.Clock.Advance(TimeSpan.FromDays(1));
        Assert.NotEqual(first.Tasks[0].ConfigTaskId, (await Board(player, QuestType.Marathon)).Tasks[0].ConfigTaskId);
    }

    [Fact]
    public async Task APointIsTakenOnceAndThePremiumTrackIsPaidFor()
    {
        await using var backend = await TestBackend.StartAsync();
        using var player = await backend.LoginAsync();
        await player.Inventory.UpgradeCardLevelAsync(new CardUpgradeLevelRequest { Id = "needler", LevelCount = 2 });
        await player.Inventory.UpgradeCardLevelAsync(new CardUpgradeLevelRequest { Id = "fiddler", LevelCount = 1 });

        // 180 points after four days: one free reward, and one for owners of the premium pass.
        backend.Clock.Advance(TimeSpan.FromDays(4));
        await player.Inventory.UpgradeCardLevelAsync(new CardUpgradeLevelRequest { Id = "sprats", LevelCount = 3 });
        var pass = await Board(player, QuestType.BattlePass);
        Assert.Equal([1], pass.Points.Select(point => point.PointId));

        await AssertRefused(Claim(player, pass, 1, 2));
        Assert.Equal([1], (await Claim(player, pass, 1)).PointsTaken);
        await AssertRefused(Claim(player, pass, 1));

        // In tokens: 4.99 dollars at a quarter each make 20, and the player has 5.
        await AssertRefused(player.Shop.BuyItemAsync(new BuyItemRequest { Sku = "tide-pass-tokens_1", GroupId = 1 }).ResponseAsync);
        await AssertRefused(Claim(player, pass, 2));
    }

    [Fact]
    public async Task AFinishedTourCanStillBeCollectedForOneMore()
    {
        await using var backend = await TestBackend.StartAsync();
        var old = await Board(await backend.LoginAsync(), QuestType.BattlePass);

        // Who played into the new tour doesn't go on with the tasks of the old one.
        backend.Clock.Advance(TimeSpan.FromDays(28));
        using var player = await backend.LoginAsync();
        await player.Inventory.UpgradeCardLevelAsync(new CardUpgradeLevelRequest { Id = "needler", LevelCount = 1 });
        Assert.Equal(old.Tour + 1, (await Board(player, QuestType.BattlePass)).Tour);
        var previous = await player.Quests.GetPreviousQuestsStateAsync(Empty);
        Assert.Equal(old, previous.Quests.Single(quest => quest.Type == QuestType.BattlePass && quest.Tour == old.Tour));

        backend.Clock.Advance(TimeSpan.FromDays(28 * 2));
        using var later = await backend.LoginAsync();
        Assert.Equal(old.Tour + 3, (await Board(later, QuestType.BattlePass)).Tour);
        Assert.DoesNotContain((await later.Quests.GetPreviousQuestsStateAsync(Empty)).Quests, quest => quest.Tour == old.Tour);
    }

    [Fact]
    public void TheTrophyRoadKeepsItsPromiseInAHigherLeague()
    {
        var now = new DateTime(2026, 1, 7, 0, 0, 0, DateTimeKind.Utc);
        var config = new GameConfig(ContentFolder.Load(TestBackend.Content), now);
        var player = config.NewPlayer.Clone();
        QuestBoards.Refresh(player, config, now);
        player.Profile.League = 6;
        int gold = QuestBoards.Claim(player, new ClaimQuestRewardRequest { PointsToTake = { 1 } }, config).Rewards.Single().CurrencyReward.Amount;
        var promised = config.Tables.Rewards.ContentCurrency.First(row => row.RewardId == config.Tables.Quests.TrophyRoad[0].RewardId);
        Assert.InRange(gold, promised.Min, promised.Max);
    }

    static async Task<QuestState> Board(TestPlayer player, QuestType type) =>
        (await player.Quests.GetCurrentQuestsStateAsync(Empty)).Quests.Single(quest => quest.Type == type);

    static async Task<ClaimQuestRewardResponse> Claim(TestPlayer player, QuestState board, params int[] points) =>
        await player.Quests.ClaimQuestRewardAsync(
            new ClaimQuestRewardRequest
            {
                Type = board.Type,
                Season = board.Season,
                Tour = board.Tour,
                PointsToTake = { points },
            }
        );

    static async Task AssertRefused(Task call) => Assert.Equal(StatusCode.FailedPrecondition, (await Assert.ThrowsAsync<RpcException>(() => call)).StatusCode);
}
