namespace Orrery.Views;

/// <summary>The cells of a capture zone on the map on screen, and the border round them.</summary>
public sealed class Zone : Scenescript
{
    static readonly float3 aboveGround = new(0f, 0.1f, 0f);

    /// <summary>World boxes of a zone that no map data describes.</summary>
    public Bounds[] bounds = [];

    public Grid grid = null!;
    public Cell[] cells = [];
    public ZoneBorderDrawer border = null!;

    public void SetupByBounds()
    {
        cells = grid.GetCellsByBounds(bounds);
        BuildZone(cells, border);
    }

    public void ApplyData(MapData.Zone data)
    {
        Free(cells, border);
        cells = grid.GetCellsByBounds(data.points);
        BuildZone(cells, border);
    }

    public static void ApplyData(Grid grid, MapData.Zone data, ZoneBorderDrawer borderDrawer)
    {
        Free(grid.cells, borderDrawer);
        BuildZone(grid.GetCellsByBounds(data.points), borderDrawer);
    }

    public bool Contains(float2 position) => Array.Exists(bounds, box => box.Contains(new float3(position.x, box.center.y, position.y)));

    public bool Contains(float3 position) => Array.Exists(bounds, box => box.Contains(new float3(position.x, 0f, position.z)));

    public Cell? GetCell(int2 position) => Array.Find(cells, cell => cell.position == position);

    public Cell? GetNearestCell(float3 position) => cells.MinBy(cell => (cell.prop.position - position).lengthSquared);

    /// <summary>Marks the cells, and lays the border round the largest group of them.</summary>
    public static void BuildZone(Cell[] cells, ZoneBorderDrawer drawer)
    {
        if (cells.Length == 0)
            return;
        foreach (var cell in cells)
            cell.zone = drawer;
        var largest = CellUtils.GetClusters(cells).MaxBy(static cluster => cluster.Count)!;
        var path = CellUtils.HullToPath(CellUtils.GetHull(largest, drawer), drawer, aboveGround);
        var smooth = SmoothPath(path, 0.5f);
        drawer.SetPositions([.. smooth], smooth.Count);
    }

    /// <summary>Rounds each corner of a closed path, from the middle of one edge to that of the next.</summary>
    /// <param name="step">Share of a corner from point to point.</param>
    public static List<float3> SmoothPath(List<float3> path, float step)
    {
        var smooth = new List<float3>();
        for (int i = 0; i < path.Count; i++)
        {
            var corner = path[i];
            var from = (path[RollIndex(i - 1, path.Count)] + corner) / 2f;
            var to = (corner + path[RollIndex(i + 1, path.Count)]) / 2f;
            for (float t = 0f; t <= 1f; t += step)
                smooth.Add(MathUtils.CalculateBezier(from, (corner + from) / 2f, (corner + to) / 2f, to, t));
        }
        return smooth;
    }

    /// <summary>Sets points along the edges of a closed path.</summary>
    /// <param name="step">Share of an edge from point to point.</param>
    public static List<float3> SmoothPathLinear(List<float3> path, float step)
    {
        var smooth = new List<float3>();
        for (int i = 0; i < path.Count; i++)
        for (float t = 0f; t <= 1f; t += step)
            smooth.Add(path[i] + (path[RollIndex(i + 1, path.Count)] - path[i]) * math.clamp(t, 0f, 1f));
        return smooth;
    }

    /// <summary>Wraps an index around in a closed path: -1 is the last one.</summary>
    public static int RollIndex(int index, int length) => (index % length + length) % length;

    static void Free(Cell[] cells, ZoneBorderDrawer border)
    {
        foreach (var cell in cells)
            if (cell.zone == border)
                cell.zone = null;
    }
}
