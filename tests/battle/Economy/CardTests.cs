using Orrery.Gameplay.Features.Gameplay.Mechanics.BuildingCooldown.Components;
using float3 = Hollin.float3;

namespace Orrery.Tests;

public sealed class CardTests : IDisposable
{
    readonly Market market = new();

    public void Dispose() => market.Dispose();

    [Fact]
    public void ACardIsPaidOnceAndSendsItsUnitsToTheirPlace()
    {
        market.battle.MakePeace();
        market.SetMana(1, 10);
        var target = new float3(-45f, 0f, 15f);
        int count = PlayerUtils.GetCardCount(market.Player(1), 3);
        market.battle.InTick(() => market.Play(1, Market.sprats, target));
        market.battle.Run(4);
        var made = market.FindAll(1, Market.sprats);
        Assert.Equal((3, count - 1), (made.Count, PlayerUtils.GetCardCount(market.Player(1), 3)));
        Assert.InRange(market.Mana(1), 8, 9);
        Assert.Single([market.Find(1, Market.hall), market.Find(1, Market.yard)], static factory => factory.Has<BuildingProductionCooldown>());
        market.battle.Run(400);
        Assert.All(made, unit => Assert.InRange(Hollin.math.distance(unit.GetPosition(), target), 0f, 9f));
        Assert.All(made, unit => Assert.All(made.Where(other => other != unit), other => Assert.True(Hollin.math.distance(unit.GetPosition(), other.GetPosition()) > 2f)));
        Assert.Empty(market.refusals);
    }
}
