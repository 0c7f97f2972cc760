namespace Hollin.Tests;

public sealed class TilemapTests : IDisposable
{
    readonly Engine engine = new();
    readonly Tilemap map;

    public TilemapTests()
    {
        var grid = new Sceneprop("grid") { position = new float3(100f, 0f, 0f) };
        grid.Add<GridLayout>(l => l.cellSize = new float3(5f, 5f, 8f));
        map = new Sceneprop("tiles", grid).Add<Tilemap>();
        map.prop.localPosition = float3.zero;
    }

    public void Dispose() => engine.Dispose();

    [Fact]
    public void CellsLieOnTheGroundAndRoundDown()
    {
        Assert.Equal(new float3(90f, 0f, 15f), map.layout.CellToWorld(new int3(-2, 3, 0)));
        Assert.Equal(new float3(92.5f, 8f, 17.5f), map.layout.CellCenterToWorld(new int3(-2, 3, 1)));
        Assert.Equal(new int3(-1, 0, 0), map.layout.WorldToCell(new float3(99.9f, 0.5f, 0f)));
        Assert.Equal(new int3(-2, 3, 0), map.layout.WorldToCell(map.layout.CellToWorld(new int3(-2, 3, 0))));
    }

    [Fact]
    public void ABlockRunsAlongXFirstAndEmptyCellsGiveNothing()
    {
        var (a, b) = (new Tile(), new Tile());
        var box = new CellBox(new int3(-1, -1, 0), new int3(3, 2, 1));
        map.SetBlock(box, [a, null, b, null, a, null]);
        Assert.Same(b, map.GetTile(new int3(1, -1, 0)));
        Assert.Same(a, map.GetTile(new int3(0, 0, 0)));
        Assert.Equal([a, null, b, null, a, null], map.GetBlock(box));
        Assert.Equal(new CellBox(new int3(-1, -1, 0), new int3(3, 2, 1)), map.bounds);
        map.Clear(new CellBox(new int3(-150, -150, -150), new int3(300, 300, 300)));
        Assert.Equal(0, map.tileCount);
    }

    [Fact]
    public void ARuleTileFollowsItsNeighbours()
    {
        using var texture = new Texture(1, 1);
        var (alone, edge) = (new Sprite(texture, name: "alone"), new Sprite(texture, name: "edge"));
        var road = new RuleTile
        {
            sprite = alone,
            rules =
            [
                new TileRule
                {
                    pattern = "?.?" + ".?#" + "?.?",
                    symmetry = RuleSymmetry.Rotated,
                    sprites = [edge],
                },
            ],
        };
        map.SetTile(int3.zero, road);
        Assert.Same(alone, map.GetSprite(int3.zero));
        map.SetTile(new int3(0, 1, 0), road);
        Assert.Same(edge, map.GetSprite(int3.zero));
        // The pattern looks to the right; here the neighbour lies above, so the sprite is turned up.
        Assert.Equal(new float3(0f, 1f, 0f), map.GetTransform(int3.zero).TransformVector(float3.right));
        map.SetTile(new int3(0, 1, 0), null);
        Assert.Same(alone, map.GetSprite(int3.zero));
    }

    [Fact]
    public void AnObjectStandsOnItsCellAsLongAsTheTile()
    {
        var tree = new Tile { tessform = new Tessform("tree", static _ => { }) };
        map.SetTile(new int3(1, 1, 0), tree);
        var instance = map.GetInstance(new int3(1, 1, 0));
        Assert.Equal(new float3(107.5f, 0f, 7.5f), instance!.position);
        map.SetTile(new int3(1, 1, 0), null);
        engine.RunFrame(0.01f);
        Assert.False(instance.IsAlive());
    }
}
