using Orrery.Gameplay;

namespace Orrery.Tests;

public sealed class BattleStartTests
{
    [Fact]
    public void ALocalBattleHasItsMapItsPlayersAndTheirBases()
    {
        using var battle = TestBattle.Start();
        battle.Run(5);
        var players = battle.world.GetFeature<PlayersFeature>()!;
        Assert.Equal(2, players.allPlayers.Count);
        Assert.Equal(10, players.GetActivePlayerEntity().Read<PlayerUnitsDeck>().deck.Length);
        foreach (var player in players.allPlayers)
            Assert.Equal(player, UnitUtils.GetOwner(player.Read<PlayerMainBase>().entity));

        // Spectators can take either player's view.
        players.SetActivePlayer(2, notify: true);
        Assert.Equal(players.GetPlayerEntityByActorId(2), players.GetActivePlayerEntity());
    }

    [Theory]
    [InlineData(0)]
    [InlineData(99)]
    public void AnUnknownMapFailsTheLoadWithAMessage(int mapId)
    {
        using var battle = TestBattle.StartBroken(mapId);
        Assert.Contains($"There is no map with the id {mapId}. Known ids:", battle.failure);
        Assert.NotEmpty(LoggedErrors.Take());
    }
}
