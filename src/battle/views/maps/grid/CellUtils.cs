namespace Orrery.Views;

/// <summary>Turns the cells of a zone into its outline.</summary>
public static class CellUtils
{
    public static readonly int2[] hullStepDirections = [new(0, 1), new(1, 0), new(0, -1), new(-1, 0)];

    /// <summary>The directions in which to look for the next cell, by the direction of the last step: the outline keeps the zone on its right.</summary>
    public static readonly int2[][] hullPickDirections =
    [
        [new(-1, 0), new(0, 1), new(1, 0)],
        [new(0, 1), new(1, 0), new(0, -1)],
        [new(1, 0), new(0, -1), new(-1, 0)],
        [new(0, -1), new(-1, 0), new(0, 1)],
    ];

    public static readonly int2[] corners = [new(-1, -1), new(-1, 1), new(1, 1), new(1, -1)];
    public static readonly float3[] cornerToDirection = [new(-1, 0, -1), new(-1, 0, 1), new(1, 0, 1), new(1, 0, -1)];

    /// <summary>Groups cells that are connected by their sides.</summary>
    public static List<List<Cell>> GetClusters(IReadOnlyList<Cell> cells)
    {
        var clusters = new List<List<Cell>>();
        var left = cells.ToHashSet();
        foreach (var first in cells)
            if (left.Remove(first))
                clusters.Add(Grow(first, left));
        return clusters;
    }

    /// <summary>The cells along the edge of a cluster, in order.</summary>
    /// <param name="zone">Marks the cells that belong to it.</param>
    public static List<Cell> GetHull(IReadOnlyList<Cell> cells, Scenescript zone)
    {
        var hull = new List<Cell>();
        Cell? current = cells.OrderByDescending(static cell => cell.position.y).ThenBy(static cell => cell.position.x).FirstOrDefault();
        if (current == null)
            return hull;
        hull.Add(current);
        int direction = 0;
        while (current != null && hull.Count <= 2 * cells.Count)
        {
            var next = Step(current, zone, ref direction);
            if (next != null)
            {
                if (hull.Count >= 2 && next == hull[1] && current == hull[0] || next == hull[0] && direction == 0)
                    break;
                hull.Add(next);
            }
            current = next;
        }
        return hull;
    }

    /// <summary>The corners of the outline's cells that the zone doesn't cover.</summary>
    public static List<float3> HullToPath(IReadOnlyList<Cell> hull, Scenescript zone, float3 offset)
    {
        var path = new List<float3>();
        for (int i = 0; i < hull.Count; i++)
        {
            var cell = hull[i];
            int first = Array.IndexOf(hullStepDirections, hull[(i + 1) % hull.Count].position - cell.position);
            for (int k = 0; k < (first < 0 ? 4 : 3); k++)
            {
                int corner = (Math.Max(first, 0) + k) % 4;
                if (!Array.Exists(cell.neighbours, one => one != null && one.zone == zone && one.position - cell.position == corners[corner]))
                    AddPoint(path, offset + cell.grid.GetWorldPosition(cell) + cornerToDirection[corner] * (cell.grid.cellSize / 2f));
            }
        }
        return path;
    }

    static List<Cell> Grow(Cell first, HashSet<Cell> left)
    {
        var cluster = new List<Cell> { first };
        for (int i = 0; i < cluster.Count; i++)
        // Every other neighbour shares a side.
        for (int k = 0; k < 8; k += 2)
            if (cluster[i].neighbours[k] is { } neighbour && left.Remove(neighbour))
                cluster.Add(neighbour);
        return cluster;
    }

    static Cell? Step(Cell from, Scenescript zone, ref int direction)
    {
        for (int i = 0; i < 4; i++)
        {
            direction = (direction + i) % 4;
            foreach (var step in hullPickDirections[direction])
            {
                if (Array.Find(from.neighbours, one => one != null && one.zone == zone && one.position - from.position == step) is not { } next)
                    continue;
                direction = Array.IndexOf(hullStepDirections, step);
                return next;
            }
        }
        return null;
    }

    // Corners of two cells that meet become one.
    static void AddPoint(List<float3> path, float3 point)
    {
        int same = path.FindLastIndex(other => (other - point).lengthSquared < 0.010000001f);
        if (same < 0)
            path.Add(point);
        else
            path[same] = (path[same] + point) * 0.5f;
    }
}
