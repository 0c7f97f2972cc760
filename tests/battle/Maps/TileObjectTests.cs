using Hollin;
using Orrery.Views;

namespace Orrery.Tests.Maps;

public sealed class TileObjectTests : IDisposable
{
    static readonly Tessform thing = new("thing", static _ => { });

    readonly Engine engine = new();

    public void Dispose() => engine.Dispose();

    [Fact]
    public void ObjectsStandOnEveryOtherCell()
    {
        var tilemap = new Sceneprop("tiles").Add<Tilemap>();
        var grass = new Tile();
        Assert.Equal(
            [(0, 0), (1, 1), (2, 0), (-1, 3)],
            CellsWithObjects(tilemap, new TreeRuleTile { tessforms = [thing], defaultTile = grass }, (0, 0), (1, 0), (1, 1), (2, 0), (0, -1), (-1, 3))
        );
        Assert.Same(grass, tilemap.GetTile(new int3(1, 0, 0)));
        tilemap.Clear();
        Assert.Equal(
            [(0, 1), (1, 0)],
            CellsWithObjects(tilemap, new RandomScenepropTile { tessforms = [thing], checkmate = true }, (0, 0), (0, 1), (1, 0), (1, 1))
        );
    }

    [Theory]
    [InlineData(0f, 0.3f)]
    [InlineData(0.5f, 0.5f)]
    public void AStateStartsNoEarlierThanItsOffset(float entered, float expected)
    {
        var prop = new Sceneprop("kelp");
        var animator = prop.Add<Animator>(one =>
            one.config = new AnimatorConfig
            {
                floats = new() { ["offset"] = 0.3f },
                states = [new AnimatorState { name = "sway", seconds = 1f }],
            }
        );
        prop.Add<SetOffset>(one => one.offsetParameter = "offset");
        animator.Play("sway", entered);
        Assert.Equal(expected, animator.normalizedTime);
    }

    IEnumerable<(int, int)> CellsWithObjects(Tilemap tilemap, Tile tile, params (int x, int y)[] cells)
    {
        foreach (var (x, y) in cells)
            tilemap.SetTile(new int3(x, y, 0), tile);
        engine.RunFrame(0.1f);
        return cells.Where(cell => tilemap.GetInstance(new int3(cell.x, cell.y, 0)) is { isDestroyed: false });
    }
}
