using Grpc.Core;

namespace Orrery.Meta.Tests;

public sealed class TimeTests
{
    [Fact]
    public void ANewSeasonIsFetchedAutomatically()
    {
        using var game = new TestGame(load: false);
        game.Advance(new DateTime(2026, 2, 1, 23, 0, 0, DateTimeKind.Utc) - game.engine.time.utcNow);
        Assert.Null(game.Load());
        var pass = Metagame.quests.battlePass;
        var old = pass.GetCurrentSeason()!;
        game.faults.Fail("GetCurrentQuestsState", StatusCode.Unavailable, times: 1);
        game.Advance(TimeSpan.FromHours(1));
        Assert.True(game.WaitUntil(() => pass.GetCurrentSeason() is { } season && season.id != old.id));
        game.AssertShowsWhatTheServerHas();
    }

    [Fact]
    public void SeasonsGoOnWithoutARestart()
    {
        using var game = new TestGame();
        var quests = Metagame.quests;
        for (int change = 1; change <= 3; change++)
        {
            AdvanceBySeason(game);
            Assert.True(
                game.WaitUntil(() =>
                    quests.battlePass.GetCurrentSeason() is { levels.Length: > 0 } pass
                    && pass.id == 1 + change
                    && Metagame.shop.GetShopItem("tide-pass_1") != null
                ),
                $"Change {change} brought no pass."
            );
            Assert.True(
                game.WaitUntil(() =>
                    quests.marathon.GetCurrentSeason() is { days.Length: > 0 }
                    && quests.bountyBoard.GetCurrentSeason() != null
                    && Metagame.leaderboards.GetDivisionConfigForCurrentTour() != null
                ),
                $"Change {change} brought no tasks or no tour."
            );
            game.AssertShowsWhatTheServerHas();
        }
    }

    [Fact]
    public void APassOfAnEndedSeasonCannotBeBought()
    {
        using var game = new TestGame();
        var offer = Metagame.shop.GetShopItem("tide-pass_1")!;
        AdvanceBySeason(game);
        Assert.Throws<CouponException>(() => game.Run(Metagame.shop.BuyItemAsync(offer)));
        Assert.Equal(0, game.faults.CountOf("BuyItem"));
    }

    [Fact]
    public void AnAnswerAfterTheEndIsDropped()
    {
        using var game = new TestGame();
        var line = new TaskCompletionSource();
        game.faults.Hold("GetPreviousQuestsState", line.Task);
        var late = Metagame.quests.UpdateFromServerAsync(seasonChanged: false);
        game.Run(Metagame.OnGameUnload());
        line.SetResult();
        game.Run(late);

        AdvanceBySeason(game);
        game.Run(App.BootloadableConfigs.Update());
        game.Run(Metagame.OnGameLoad());
        game.AssertShowsWhatTheServerHas();
    }

    [Fact]
    public void DollarPricesAreUnknownUntilThereIsARate()
    {
        using var game = new TestGame();
        Metagame.tokenChangeRate.cmRate.Value = null;
        var price = UniversalPrice.Convert(PriceType.CmTokenUsd, 0.5m);
        Assert.Equal(CurrencyUtils.UNKNOWN_PRICE, CurrencyUtils.PriceFormatWithRate(price));
        Assert.False(Metagame.inventory.wallet.HasFunds(price));
        Assert.Throws<NotEnoughFoundsException>(() => game.Run(Metagame.shop.BuyItemAsync(Metagame.shop.GetShopItem("angler")!)));
        Assert.Equal(0, game.faults.CountOf("BuyItem"));

        Assert.True(game.WaitUntil(() => Metagame.tokenChangeRate.cmRate.Value != null));
        Assert.True(Metagame.inventory.wallet.HasFunds(price));
    }

    [Fact]
    public void RequestsBecomeRarerIfNothingIsRenewed()
    {
        using var game = new TestGame();
        game.faults.Fail("GetItemsAvailability", StatusCode.Unavailable);
        int before = 0;
        game.Advance(TimeSpan.FromDays(2));
        for (int second = 0; second < 120; second++)
        {
            if (second == 60)
                before = game.faults.CountOf("GetItemsAvailability");
            game.Advance(TimeSpan.FromSeconds(1));
            game.WaitForPing();
            game.Run(Session.current.services.profile.GetCurrentProfileAsync(Net.Empty).ResponseAsync);
        }
        // How often exactly depends on how quickly the machine answers.
        Assert.InRange(game.faults.CountOf("GetItemsAvailability") - before, 1, before / 2);
    }

    /// <summary>The session expires without calls for longer.</summary>
    static void AdvanceBySeason(TestGame game)
    {
        for (int days = 0; days < 28; days += 4)
        {
            game.Advance(TimeSpan.FromDays(4));
            game.AskServer();
        }
    }
}
