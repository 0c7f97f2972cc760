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

        Battle.account = new ProfileBattleAccount();
        Begin(game);
        var players = Worlds.current.GetFeature<PlayersFeature>()!;
        var deck = players.GetActivePlayerEntity().Read<PlayerUnitsDeck>().deck;
        var own = inventory
            .deck.Value!.slots.Where(slot => slot.config.SlotType == Cindermoor.Interop.UnitType.Unit)
            .Select(slot => (slot.GetUnitId() % 1000, slot.GetCard()!.data.Level));
        Assert.Equal(own, Enumerable.Range(0, deck.Length).Select(i => (deck[i].type.id % 1000, deck[i].upgradeLevel)));
    }

    [Fact]
    public void ABattleContinuesWhereItWasAfterASuspension()
    {
        using var game = new TestGame();
        BattleAssets.Register(game.engine.assets);
        BattleScenes.Register(game.engine.scenes);
        Begin(game);
        float before = Worlds.current.GetTime();
        game.engine.RunFrame(60);
        game.engine.RunFrame(0.1f);
        Assert.InRange(Worlds.current.GetTime() - before, 0.1f, 2f);
    }

    static void Begin(TestGame game)
    {
        string? failure = null;
        Battle.onFailed += Fail;
        Battle.CreateAndLoad(BattleParameters.Default with { type = BattleType.Custom, selectedMapIds = [1] });
        Assert.True(
            game.WaitUntil(() => failure != null || (Battle.current?.state == Battle.State.Loaded && Worlds.current.GetState<OrreryState>().gameIsStarted))
        );
        Battle.onFailed -= Fail;
        Assert.Null(failure);

        void Fail(string cause) => failure = cause;
    }
}
