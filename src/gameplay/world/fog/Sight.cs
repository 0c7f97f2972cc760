namespace Orrery.Gameplay;

/// <summary>The nodes that an entity reveals to its team: a disc or a rectangle. The default value reveals nothing.</summary>
public readonly record struct Sight
{
    // This radius covers the largest map from any node.
    const int maxRadius = 1024;

    // By radius: half the width of a disc in each of its rows, starting with the middle one.
    static readonly int[]?[] halves = new int[]?[maxRadius + 1];

    public readonly int team;

    // The centre of a disc, or the lowest corner of a rectangle.
    readonly int x,
        y;

    /// <summary>The radius of a disc plus one; 0 for a rectangle.</summary>
    readonly int reach;
    readonly int width,
        height;

    Sight(int team, int x, int y, int reach, int width, int height) =>
        (this.team, this.x, this.y, this.reach, this.width, this.height) = (team, x, y, reach, width, height);

    /// <param name="radius">0 only reveals the centre, and negative values reveal nothing.</param>
    public static Sight Disc(int team, int x, int y, int radius)
    {
        if (radius < 0)
            return default;
        radius = Math.Min(radius, maxRadius);
        halves[radius] ??= MeasureRows(radius);
        return new Sight(team, x, y, radius + 1, 0, 0);
    }

    public static Sight Rectangle(int team, int x, int y, int width, int height) => new(team, x, y, 0, width, height);

    /// <summary>The first row, and the one after the last.</summary>
    public (int from, int to) rows => reach > 0 ? (y - reach + 1, y + reach) : (y, y + height);

    /// <summary>Returns the first revealed node in a row, and the one after the last. Both are the same if there is none.</summary>
    /// <param name="mapWidth">Nodes outside this width are excluded.</param>
    public (int from, int to) At(int row, int mapWidth)
    {
        int from = x,
            to = x + width;
        if (reach > 0)
        {
            int away = Math.Abs(row - y);
            if (away >= reach)
                return default;
            int half = halves[reach - 1]![away];
            (from, to) = (x - half, x + half + 1);
        }
        else if (row < y || row >= y + height)
        {
            return default;
        }
        (from, to) = (Math.Max(from, 0), Math.Min(to, mapWidth));
        return from < to ? (from, to) : default;
    }

    static int[] MeasureRows(int radius)
    {
        int[] rows = new int[radius + 1];
        for (int half = radius, row = 0; row <= radius; row++)
        {
            while (half * half + row * row > radius * radius)
                half--;
            rows[row] = half;
        }
        return rows;
    }
}
