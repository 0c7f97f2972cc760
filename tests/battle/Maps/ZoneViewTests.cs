using Hollin;
using Orrery.Gameplay;
using Orrery.Views;

namespace Orrery.Tests.Maps;

public sealed class ZoneViewTests
{
    [Fact]
    public void ABorderShowsTheOwnerAndTheCapturingPlayer()
    {
        using var battle = TestBattle.Start();
        battle.Run(5);
        var players = battle.world.GetFeature<PlayersFeature>()!;
        var view = ViewOf(new int3(0, 0, 0));
        var border = view.prop.GetInChildren<ZoneBorderDrawer>()!;
        Assert.Equal((0f, 0), (border.progress, border.sideFrom));

        view.entity.Set(new OwnerChangeRequest { owner = players.GetPlayerEntityByPlayer(Player.Player1), timer = 0.4f });
        battle.Run(2);
        Assert.InRange(border.progress, 0.35f, 0.45f);
        Assert.Equal((0, 1), (border.sideFrom, border.sideTo));

        // Out of sight, after the initial visibility: the last seen state stays.
        battle.Run(200);
        var hidden = ViewOf(new int3(12, -1, 0));
        hidden.entity.Set(new OwnerChangeRequest { owner = players.GetPlayerEntityByPlayer(Player.Player1), timer = 0.4f });
        battle.Run(2);
        Assert.Equal(0f, hidden.prop.GetInChildren<ZoneBorderDrawer>()!.progress);
    }

    [Fact]
    public void TheGroundFollowsTheOwnerWhereItMay()
    {
        using var battle = TestBattle.Start();
        var view = ViewOf(new int3(0, 0, 0));
        var tilemap = MapView.Of(battle.world).grid.backTilemap;
        var (before, own, foreign) = (tilemap.GetTile(new int3(0, 0, 0))!, new Tile(), new Tile());
        view.allTiles = [before];
        view.playerTiles =
        [
            new()
            {
                player = Player.Player1,
                checkAlly = true,
                playerAlly = PlayerAuth.Enemy,
                tile = foreign,
            },
            new()
            {
                player = Player.Player1,
                checkAlly = true,
                playerAlly = PlayerAuth.Ally,
                tile = own,
            },
        ];
        int others = view.entity.Read<ZoneMapData>().data.points.Count(cell => tilemap.GetTile(cell) != before);
        view.UpdateTiles(battle.world.GetFeature<PlayersFeature>()!.GetPlayerEntityByPlayer(Player.Player2), isAlly: true);
        Assert.Equal(own, tilemap.GetTile(new int3(0, 0, 0)));
        Assert.Equal(others, view.entity.Read<ZoneMapData>().data.points.Count(cell => tilemap.GetTile(cell) != own));
    }

    static ZoneView ViewOf(int3 cell)
    {
        var found = new List<ZoneView>();
        Engine.current.scenes.CollectAll(found);
        return found.Single(view => view.entity.Read<ZoneMapData>().data.Contains(cell));
    }
}
