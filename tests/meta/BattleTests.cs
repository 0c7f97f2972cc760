using Loam.ECS;
using Orrery.Gameplay;

namespace Orrery.Meta.Tests;

public sealed class BattleTests
{
    [Fact]
    public void ABattleIsPlayedWithTheOwnDeck()
    {
        using var game = new TestGame();
        BattleAssets.Register(game.engine.assets);
        BattleScenes.Register(game.engine.scenes);
        var inventory = Metagame.inventory;
        var card = inventory
            .deck.Value!.slots.First(slot => slot.config.SlotType == Cindermoor.Interop.UnitType.Unit && slot.GetCard() is { hasShardsForNextLevel: true })
            .GetCard()!;
        game.Run(inventory.UpgradeCardAsync(card.data.Id));

        string? failure = null;
        Battle.onFailed += Fail;
        Battle.account = new ProfileBattleAccount();
        Battle.CreateAndLoad(BattleParameters.Default with { type = BattleType.Custom, selectedMapIds = [1] });
        Assert.True(
            game.WaitUntil(() => failure != null || (Battle.current?.state == Battle.State.Loaded && Worlds.current.GetState<OrreryState>().gameIsStarted))
        );
        Battle.onFailed -= Fail;
        Assert.Null(failure);

        var players = Worlds.current.GetFeature<PlayersFeature>()!;
        var deck = players.GetActivePlayerEntity().Read<PlayerUnitsDeck>().deck;
        var own = inventory
            .deck.Value!.slots.Where(slot => slot.config.SlotType == Cindermoor.Interop.UnitType.Unit)
            .Select(slot => (slot.GetUnitId() % 1000, slot.GetCard()!.data.Level));
        Assert.Equal(own, Enumerable.Range(0, deck.Length).Select(i => (deck[i].type.id % 1000, deck[i].upgradeLevel)));

        void Fail(string cause) => failure = cause;
    }
}
