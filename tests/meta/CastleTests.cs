using Grpc.Core;
using R3;

namespace Orrery.Meta.Tests;

public sealed class CastleTests
{
    [Fact]
    public void ATrainedCardLeavesTheDeckAndReturnsOneLevelHigher()
    {
        using var game = new TestGame();
        var (castles, inventory) = (Metagame.castles, Metagame.inventory);
        var slot = inventory.deck.Value!.slots.First(slot => slot.config.SlotType == UnitType.Unit && slot.GetCard() is { data.Rarity: Rarity.Common });
        var card = slot.GetCard()!;
        var duration = castles.GetTrainDuration(castles.GetFreeCamp(TrainingCampType.Regular), card);
        game.Run(castles.StartTraining(card.data.Id, TrainingCampType.Regular, default));
        Assert.NotEqual(card.data.Id, slot.GetCardId());
        Assert.Throws<RpcException>(() => game.Run(inventory.UpgradeCardAsync(card.data.Id)));
        game.AssertShowsWhatTheServerHas();

        game.Advance(duration - TimeSpan.FromSeconds(2));
        Assert.False(castles.HasAnyFinishedUnit(TrainingCampType.Regular));
        bool isShown = false;
        using var shown = castles.camps.Subscribe(_ => isShown = castles.HasAnyFinishedUnit(TrainingCampType.Regular));
        game.Advance(TimeSpan.FromSeconds(2));
        Assert.True(game.WaitUntil(() => isShown));
        game.Run(castles.FinishAllTraining(TrainingCampType.Regular, default));
        Assert.Equal(card.data.Level + 1, inventory.GetCard(card.data.Id)!.data.Level);
        // The basic card only filled in.
        Assert.True(game.WaitUntil(() => inventory.deck.Value!.HasCardId(card.data.Id)));
        game.AssertShowsWhatTheServerHas();
    }

    [Fact]
    public void OffersStayUntilTheirTimeIsUp()
    {
        using var game = new TestGame();
        var castles = Metagame.castles;
        var tavern = castles.taverns.Value!.Single();
        game.Run(castles.UpdateCastlesFromServerAsync(default));
        Assert.Equal(tavern, castles.taverns.Value!.Single());
        var bought = game.Run(castles.PurchaseTavernUnit(tavern, tavern.Units[0], default));
        Assert.Equal(tavern.Units[0].Card, bought.data);
        game.AssertShowsWhatTheServerHas();
        // Without gold, the client doesn't call the server.
        Assert.Throws<NotEnoughFoundsException>(() => game.Run(castles.PurchaseTavernUnit(tavern, tavern.Units[1], default)));
        game.Run(castles.UpdateCastlesFromServerAsync(default));
        Assert.Equal(0, castles.CountTavernsOpened());

        game.Advance(castles.TavernsTimeTillRefresh());
        Assert.True(game.WaitUntil(() => castles.CountTavernsOpened() == 1));
    }

    [Fact]
    public void AllBuildingsShowTheBonusOfTheirGrade()
    {
        using var game = new TestGame();
        var castles = Metagame.castles;
        foreach (var grade in ServerConfigs.castles!.CastleGrades)
        {
            var fire = new CampFire { Type = CastleType.Chateau, Label = grade.CampfireLabel };
            var tavern = new Tavern { Id = 1, Label = grade.TrainingCampTavernLabel };
            castles.RefreshLocalCastles(new GetCastlesResponse { Taverns = { tavern }, CampFires = { new CampFire(), fire } });
            int percent = (int)Math.Round(grade.CampfireLabel * 100);
            Assert.Equal((percent, percent), (castles.GetCampFireBonusValueFormatted(), castles.GetTavernBonusValueFormatted(1)));
        }
    }

    [Theory]
    // After a week one fire is full before the other.
    [InlineData(0, 8), InlineData(8, 18)]
    public void CampFiresPayTheDisplayedAmount(int days, int hours)
    {
        using var game = new TestGame();
        var castles = Metagame.castles;
        for (int day = 0; day < days; day++)
        {
            game.Advance(TimeSpan.FromDays(1));
            game.Run(castles.ClaimCampFire(default));
        }
        int before = Metagame.inventory.wallet.gold.Value.Amount;
        game.Advance(TimeSpan.FromHours(hours));
        int shown = 0;
        // The server's time may have been delayed that much; the next ping corrects it.
        Assert.True(game.WaitUntil(() => (shown = castles.GetCampFireResourceAccumulated(UniversalPriceProto.PriceTypeOneofCase.GoldPrice)) > 50));
        game.Run(castles.ClaimCampFire(default));
        Assert.InRange(Metagame.inventory.wallet.gold.Value.Amount - before, shown - 1, shown + 1);
        game.AssertShowsWhatTheServerHas();
        Assert.Throws<RpcException>(() => game.Run(castles.ClaimCampFire(default)));
    }
}
