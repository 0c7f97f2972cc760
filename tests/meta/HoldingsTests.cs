using Grpc.Core;

namespace Orrery.Meta.Tests;

/// <summary>After each action, the client must show the server's state.</summary>
public sealed class HoldingsTests
{
    [Fact]
    public void ClaimsUpgradesAndPurchasesMatchTheServer()
    {
        using var game = new TestGame();
        game.AssertShowsWhatTheServerHas();

        var road = Metagame.quests.trophyRoad;
        int waiting = road.GetAvailableRewardsCount();
        int gold = Metagame.inventory.wallet.gold.Value.Amount;
        Assert.True(waiting > 0);
        Assert.NotEmpty(game.Run(road.ClaimReward(road.GetFirstAvailableReward().questPointId)));
        Assert.Equal(waiting - 1, road.GetAvailableRewardsCount());
        Assert.True(Metagame.inventory.wallet.gold.Value.Amount > gold);
        game.AssertShowsWhatTheServerHas();

        var card = Metagame.inventory.deck.Value!.slots.First(slot => slot.GetCard() is { hasNextLevel: true }).GetCard()!;
        int level = card.data.Level;
        game.Run(Metagame.inventory.UpgradeCardAsync(card.data.Id));
        Assert.Equal(level + 1, card.data.Level);
        game.AssertShowsWhatTheServerHas();

        foreach (
            var offer in Metagame
                .shop.GetAvailableShopItems()
                .Where(offer => offer.restrictions.Length == 0 && offer.priceTypes.All(price => price.price.PriceType == PriceType.Gold))
        )
        {
            if (!offer.HasEnoughFundsForItem())
                continue;
            Assert.NotEmpty(game.Run(Metagame.shop.BuyItemAsync(offer)).Rewards);
            game.AssertShowsWhatTheServerHas();
        }
    }

    [Fact]
    public void IngredientsAreCountedUntilTheyAreAnElixir()
    {
        using var game = new TestGame("sample-player");
        var inventory = Metagame.inventory;
        game.Run(Metagame.shop.BuyItemAsync(Metagame.shop.GetShopItem("ingredients")!));
        var shown = Held();
        Assert.Contains(shown, static held => held.ingredients > 0);
        game.Run(inventory.UpdateElixirsFromServerAsync());
        Assert.Equal(Held(), shown);

        (int elixirs, int ingredients)[] Held() =>
            [.. Enumerable.Range(1, 4).Select(id => (inventory.GetElixirsAmount(id), inventory.GetIngredientsAmount(id)))];
    }

    [Theory]
    [InlineData("ClaimQuestReward")]
    [InlineData("UpgradeCardLevel")]
    [InlineData("BuyItem")]
    public void ALostAnswerRefreshesTheHoldings(string call)
    {
        using var game = new TestGame();
        game.faults.LoseAnswer(call, times: 1);
        var road = Metagame.quests.trophyRoad;
        var work = call switch
        {
            "ClaimQuestReward" => road.ClaimReward(road.GetFirstAvailableReward().questPointId),
            "UpgradeCardLevel" => Metagame.inventory.UpgradeCardAsync(Metagame.inventory.cards.Value!.First(card => card.hasShardsForNextLevel).data.Id),
            _ => Metagame.shop.BuyItemAsync(Metagame.shop.GetShopItem("shards-medium")!),
        };
        Assert.Throws<RpcException>(() => game.Run(work));
        game.AssertShowsWhatTheServerHas();
        Assert.Equal(1, game.faults.CountOf(call));
    }

    [Fact]
    public void PurchasesAreDeliveredEvenIfTheRefreshFails()
    {
        using var game = new TestGame();
        var offer = Metagame.shop.GetShopItem("shards-medium")!;
        game.faults.Fail("GetCurrentQuestsState", StatusCode.Unavailable);
        Assert.NotEmpty(game.Run(Metagame.shop.BuyItemAsync(offer)).Rewards);
        game.AssertShowsWhatTheServerHas();
    }

    [Fact]
    public void ARewardCanBeClaimedOnce()
    {
        using var game = new TestGame();
        var road = Metagame.quests.trophyRoad;
        int point = road.GetFirstAvailableReward().questPointId;
        // Two presses before the first answer: nothing is left for the second.
        var pressed = new TaskCompletionSource();
        game.faults.Hold("ClaimQuestReward", pressed.Task);
        var (first, second) = (road.ClaimReward(point), road.ClaimReward(point));
        pressed.SetResult();
        Assert.NotEmpty(game.Run(first));
        Assert.Empty(game.Run(second));
        Assert.Empty(game.Run(road.ClaimReward(point)));
        Assert.Equal(1, game.faults.CountOf("ClaimQuestReward"));
        game.AssertShowsWhatTheServerHas();
    }

    [Fact]
    public void AFailedStartCountsNoRewardTwice()
    {
        using var game = new TestGame(load: false);
        game.faults.Fail("GetCastles", StatusCode.Unavailable, times: 1);
        Assert.IsType<RpcException>(game.Load());
        Assert.Null(game.Load());

        var road = Metagame.quests.trophyRoad;
        game.Run(road.ClaimReward(road.GetFirstAvailableReward().questPointId));
        game.AssertShowsWhatTheServerHas();
    }

    [Fact]
    public void MergedCardsMatchTheServer()
    {
        using var game = new TestGame();
        var (inventory, rankUp) = (Metagame.inventory, Metagame.rankUp);
        game.WaitUntil(() => Metagame.tokenChangeRate.cmRate.Value != null);
        var cards = inventory.cards.Value!.Where(card => card.data.UnitId == 1103).ToArray();
        Assert.True(rankUp.CanBeRankedUp(cards[0], dependsOnFunds: true));
        var result = game.Run(rankUp.PerformRankUp(cards));
        Assert.Equal((Rarity.Uncommon, false), (result.card.data.Rarity, result.isPending));
        game.AssertShowsWhatTheServerHas();
        Assert.False(rankUp.CanBeRankedUp(inventory.GetCard(result.card.data.Id), dependsOnFunds: false));
        Assert.True(
            game.WaitUntil(() => Metagame.tokens.wallet.HasFunds(TokenType.CmToken, 3.4m) && !Metagame.tokens.wallet.HasFunds(TokenType.CmToken, 3.41m))
        );
    }
}
