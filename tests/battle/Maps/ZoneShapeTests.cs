using Hollin;
using Orrery.Gameplay;
using Orrery.Views;

namespace Orrery.Tests.Maps;

public sealed class ZoneShapeTests : IDisposable
{
    readonly Engine engine = new();
    readonly Grid grid;

    public ZoneShapeTests()
    {
        var prop = new Sceneprop("map");
        var layout = prop.Add<GridLayout>();
        grid = prop.Add<Grid>(one => one.layoutGrid = layout);
        grid.BuildAll(new int2(8, 4));
    }

    public void Dispose() => engine.Dispose();

    [Theory]
    [InlineData(1, 0, 0, 1, 0, 2, 0, 0, 1, 1, 1, 2, 1)]
    [InlineData(2, 0, 0, 1, 0, 0, 1)]
    [InlineData(2, 0, 0, 1, 1)]
    public void CellsBecomeFewBoxes(int boxes, params int[] cells)
    {
        var list = new List<CellBox>();
        for (int i = 0; i < cells.Length; i += 2)
            list.Add(new CellBox(new int3(cells[i], cells[i + 1], 0), int3.one));
        ZoneBoundsUtils.CompressBounds(list);
        Assert.Equal((boxes, cells.Length / 2), (list.Count, list.Sum(box => box.count)));
    }

    [Fact]
    public void TheGridLiesAroundTheMiddle()
    {
        Assert.Equal(new float3(-3.5f, 0f, -1.5f), grid.GetWorldPosition(grid.cells[0]));
        Assert.Equal([true, true, true, false, false, false, false, false], grid.cells[0].neighbours.Select(one => one != null));
        Assert.Equal(new int2(5, 2), Assert.Single(grid.GetCellsByBounds([new int3(1, 0, 0)])).position);
    }

    [Fact]
    public void OnlyTheCornersOfAZoneAreInItsOutline()
    {
        var zone = grid.prop.Add<Zone>();
        var block = Mark(zone, (1, 0), (2, 0), (1, 1), (2, 1), (1, 2), (2, 2));
        var hull = CellUtils.GetHull(block, zone);
        Assert.Equal(6, hull.Count);
        var path = CellUtils.HullToPath(hull, zone, float3.zero);
        Assert.Equal((-3f, -1f, -2f, 1f), (path.Min(p => p.x), path.Max(p => p.x), path.Min(p => p.z), path.Max(p => p.z)));

        var single = Mark(zone, (6, 1));
        Assert.Equal(4, CellUtils.HullToPath(CellUtils.GetHull(single, zone), zone, float3.zero).Count);
        Assert.Equal(2, CellUtils.GetClusters([.. single, .. Mark(zone, (7, 2))]).Count);
    }

    Cell[] Mark(Zone zone, params (int x, int y)[] cells) =>
        Array.ConvertAll(
            cells,
            at =>
            {
                var cell = grid.GetCell(new int2(at.x, at.y))!;
                cell.zone = zone;
                return cell;
            }
        );
}
