using Grpc.Core;

namespace Orrery.Meta.Tests;

public sealed class ExpeditionTests
{
    [Fact]
    public void CardsReturnFromExpeditionsOrAreLost()
    {
        using var game = new TestGame();
        var (expeditions, inventory) = (Metagame.expeditions, Metagame.inventory);
        game.Run(expeditions.FetchExpeditions());
        // Back before the next day, which has other tasks.
        var journey = expeditions
            .currentExpeditions.Value!.Where(journey => journey.Duration.ToTimeSpan() < TimeSpan.FromHours(11))
            .MaxBy(journey => journey.DeathRate)!;
        var deck = inventory.deck.Value!;
        var left = deck.slots.First(slot => slot.config.SlotType == UnitType.Unit && slot.GetCard()?.data.Rarity > Rarity.Basic);
        string removed = left.GetCardId();
        left.RemoveCard();
        var spare = inventory
            .cards.Value!.Where(card => card.data.Rarity != Rarity.Basic && card.unitConfig!.Type == UnitType.Unit && !deck.HasCardId(card.data.Id))
            .Select(card => card.data.Id)
            .OrderByDescending(id => id == removed)
            .Take(journey.UnitSlots)
            .ToArray();
        Assert.Throws<RpcException>(() => game.Run(expeditions.StartExpedition(journey.Id, [inventory.deck.Value!.slots[^1].GetCardId()])));

        game.Run(expeditions.StartExpedition(journey.Id, spare));
        Assert.All(spare, id => Assert.True(inventory.GetCard(id)!.data.IsInExpedition));
        Assert.Throws<RpcException>(() => game.Run(inventory.UpgradeCardAsync(spare[0])));
        game.AssertShowsWhatTheServerHas();

        game.Advance(journey.Duration.ToTimeSpan());
        game.Run(expeditions.FetchExpeditions());
        // A lost answer doesn't tell which cards died, so the game asks again.
        game.faults.LoseAnswer("CollectExpeditionRewards", times: 1);
        var answer = game.Run(expeditions.CollectExpeditionRewards(journey.Id));
        Assert.Equal(answer.Expedition.Status == Expedition.Types.ExpeditionStatus.Success, answer.Rewards.Count > 0);
        foreach (var unit in answer.Expedition.Units)
            Assert.Equal(unit.Status == UnitInExpedition.Types.UnitInExpeditionStatus.Alive, inventory.GetCard(unit.UnitId) is { data.IsInExpedition: false });
        game.AssertShowsWhatTheServerHas();
        // Reopening the window before the answer repeats the call.
        game.Run(expeditions.CollectExpeditionRewards(journey.Id));
        game.AssertShowsWhatTheServerHas();
        game.Run(expeditions.FetchExpeditions());
        Assert.Null(expeditions.GetExpedition(journey.Id));
    }
}
