using Cindermoor.Interop;
using Grpc.Core;
using Hollin.Screens;
using Orrery;
using Orrery.Meta;
using Orrery.UI;

namespace Client.Tests;

public sealed class ShopTests : IDisposable
{
    readonly PlayedGame game = new();

    public ShopTests()
    {
        game.UntilMainScreen();
        game.player.Press("Shop");
        game.Until(() => game.player.Screens.Focused is ShopCatalogScreen { State: PartState.Shown }, "The shop");
    }

    public void Dispose() => game.Dispose();

    [Fact]
    public void TwoClicksPayOnceAndUseTheCoupon()
    {
        Assert.True(game.player.Sees("Will be available after reaching League 2."));
        OpenOffer("1 200 1 500");
        game.faults.Delay("BuyItem", TimeSpan.FromMilliseconds(300));
        game.player.Press("Buy");
        game.player.Click(game.player.Find<Button>("Buy").ScreenBounds.center);
        game.player.PressKeys(Hollin.Key.Escape);
        Assert.NotNull(game.player.Screens.Find<ShopCardScreen>());
        TakeRewards();
        AssertPurse(gold: 2500 - 1200);
        Assert.Equal(1, game.faults.CountOf("BuyItem"));
        Assert.Null(game.player.TryFind<ShopCatalogItemComponent>("1 200 1 500"));
        Assert.Empty(game.errors);
    }

    [Fact]
    public void ALimitedOfferGoesWhenItIsSoldOutAndComesBackWithItsPeriod()
    {
        OpenOffer("Captain's parcel");
        game.player.Press("Buy");
        TakeRewards();
        game.Until(() => game.player.TryFind<ShopCatalogItemComponent>("Captain's parcel") == null, "The sold out offer to go");

        OpenOffer("Handful of gold");
        Assert.True(game.player.Sees("Left: 1/1"));
        game.player.Press("Buy");
        TakeRewards();
        OpenOffer("Handful of gold");
        game.player.Press("Buy");
        game.UntilSeen("Not for sale yet.");
        Assert.Equal(2, game.faults.CountOf("BuyItem"));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ATroubledPurchaseIsToldAndLeavesTheFiguresRight(bool isLost)
    {
        if (isLost)
            game.faults.LoseAnswer("BuyItem", times: 1);
        else
            game.faults.Fail("BuyItem", StatusCode.Internal, times: 1);
        OpenOffer("Five elixirs");
        game.player.Press("Buy");
        game.UntilSeen("The shop did not answer.");
        AssertPurse(gold: isLost ? 2500 - 600 : 2500);
        // Nothing is stuck: the next one works.
        game.Until(() => game.player.TryFind<Button>("Buy") is { IsUsable: true }, "The button");
        game.player.Press("Buy");
        TakeRewards();
        AssertPurse(gold: isLost ? 2500 - 1200 : 2500 - 600);
    }

    void OpenOffer(string text)
    {
        game.Until(() => game.player.Screens.Focused is ShopCatalogScreen { State: PartState.Shown }, "The shop");
        var offer = game.player.Find<ShopCatalogItemComponent>(text);
        game.player.Find<ShopCatalogScreen>().Find<ScrollView>()!.Reveal(offer);
        game.Until(() => game.player.Screens.PartAt(offer.ScreenBounds.center)?.IsIn(offer) == true, "The offer to come into sight");
        game.player.Press(offer);
        game.Until(() => game.player.Screens.Focused is ShopCardScreen { State: PartState.Shown }, "The offer");
    }

    void TakeRewards()
    {
        game.Until(() => game.player.Screens.Find<RewardScreen>() is { State: PartState.Shown }, "The rewards");
        game.Until(() =>
        {
            if (game.player.Screens.Focused is RewardScreen)
                game.player.PressKeys(Hollin.Key.Escape);
            return game.player.Screens.Focused is ShopCatalogScreen;
        }, "The shop after the rewards");
        Assert.Null(game.player.Screens.Find<ShopCardScreen>());
    }

    void AssertPurse(int gold)
    {
        var server = game.Wait(Net.Session.current.services.bulkData.GetAllAsync(Net.Empty).ResponseAsync);
        Assert.Equal(gold, server.Currencies.Currencies.Single(static held => held.Type == CurrencyType.Gold).Amount);
        game.Until(() => Metagame.inventory.wallet.gold.Value.Amount == gold, "The same gold in the client");
    }
}
