using Hollin;

namespace Orrery.Tests.Maps;

public sealed class MapTextTests : IDisposable
{
    // 20 x 10 cells, of which the western half is written.
    const string small = """
        {
          "id": 7, "sizeX": 20, "symmetry": "Turned",
          "ground": [
            "#.........",
            "..........",
            "..........",
            "....==....",
            "..........",
            "..........",
            "..........",
            "..........",
            "..........",
            ".........."
          ],
          "areas": [
            "..........",
            "..........",
            "..........",
            ".AA.......",
            ".AA......N",
            ".........N",
            ".........N",
            "...mm.....",
            "..........",
            ".........."
          ],
          "mist": "m",
          "zones": [
            { "sign": "A", "owner": "Player1", "units": [{ "unit": "cards/hall", "at": [[-7.5, 0.5]] }] },
            { "points": [[-10, -5, 0]], "owner": "Player1" },
            { "sign": "N", "units": [{ "unit": "cards/altar", "at": [[0, 0]] }] }
          ],
          "units": [{ "unit": "cards/fiddler", "owner": "Player1", "at": [[-4.25, -2]] }]
        }
        """;

    readonly Engine engine = new();
    readonly ChangedContent content;

    public MapTextTests()
    {
        BattleAssets.Register(engine.assets);
        content = new ChangedContent(engine.assets.folder);
        engine.assets.folder = content.folder;
    }

    public void Dispose()
    {
        engine.Dispose();
        content.Dispose();
    }

    [Fact]
    public void TheOtherHalfIsTheSameTurnedRound()
    {
        content.Write("maps/small.json", small);
        var map = engine.assets.Load<MapData>("maps/small", this);
        Assert.Equal(new int2(20, 10), map.size);
        Assert.Equal(map.tiles, map.tiles.Reverse());
        Assert.Equal(map.backTiles, map.backTiles.Reverse());
        Assert.True(map.tiles[9 * 20] >= 0);

        Assert.Equal([Player.Player1, Player.Player2, Player.Player1, Player.Player2, Player.Neutral], map.zones.Select(zone => zone.owner));
        Assert.Equal(map.zones[0].points.Select(cell => new int3(-1 - cell.x, -1 - cell.y, 0)).Reverse(), map.zones[1].points);
        Assert.Equal([new int3(9, 4, 0)], map.zones[3].points);
        Assert.Equal(6, map.zones[4].points.Count);
        Assert.Equal(2, map.mistZones.Count);

        var altar = Assert.Single(map.zones[4].units);
        Assert.Equal((new int3(0, 0, 0), new float2(-0.5f, -0.5f)), (altar.position, altar.offset));
        Assert.Equal([(Player.Player1, new int3(-5, -2, 0)), (Player.Player2, new int3(4, 2, 0))], map.units.Select(unit => (unit.owner, unit.position)));
    }

    [Theory]
    [InlineData(
        "\"..........\",\n    \"....==....\"",
        "\"..x.......\",\n    \"....==....\"",
        "maps/small.json:6: \"ground\" has a \"x\", which is no tile of Palette1."
    )]
    [InlineData("....==....", "....==...", "maps/small.json:7: Row 4 of \"ground\" has 9 signs. A map of 20 x 10 cells and the symmetry \"Turned\" takes 10.")]
    [InlineData(".........N\",\n    \"...mm", ".........Q\",\n    \"...mm", "maps/small.json:22: \"areas\" has a \"Q\", but no zone")]
    [InlineData(
        "cards/fiddler",
        "cards/fidler",
        "maps/small.json:33: There is no DataConfig \"cards/fidler\" (looked for content/cards/fidler). Did you mean \"cards/fiddler\"?"
    )]
    [InlineData("[-4.25, -2]", "[-14, -2]", "maps/small.json:33: The place [-14, -2] lies outside of the map")]
    [InlineData("[-4.25, -2]", "[-9.5, 4.5]", "maps/small.json:33: fiddler cannot stand on [-9.5, 4.5]: cell (-10, 4) is a \"#\".")]
    [InlineData("[[0, 0]]", "[[5, 0]]", "maps/small.json:31: The place in cell (5, 0) lies outside of the unit's zone.")]
    [InlineData("\"sizeX\": 20", "\"sizeX\": 21", "maps/small.json:2: 21 is no MapSizeX.")]
    [InlineData("\"id\": 7, ", "", "maps/small.json:1: MapData needs a value for \"id\".")]
    public void AFaultIsNamedWithItsLine(string right, string wrong, string message)
    {
        Assert.Contains(right, small);
        content.Write("maps/small.json", small.Replace(right, wrong));
        var error = Assert.Throws<AssetException>(() => engine.assets.Load<MapData>("maps/small", this));
        Assert.Contains(message, error.Message);
    }
}
