/*
 * Builds the portals that lead out of each polygon, within its tile and across the borders to the
 * four neighbours. Link collects them in the shared buffer linked, first the tile's own, then
 * those LinkBorder finds on each side, and SortByOwner groups them by polygon in the PlacedTile.
 * Link reads the neighbours' content, so Update calls it after MakeTiles has built the missing
 * tiles, and for one tile at a time because of the buffer.
 */
namespace Hollin.Navigation;

/// <summary>A tile at its position on the map, with connections to its neighbours.</summary>
sealed class PlacedTile
{
    public MeshTile? content;

    /// <summary>The portals of polygon i are those from firstPortal[i] to firstPortal[i + 1].</summary>
    public int[] firstPortal = new int[8];
    public Portal[] portals = new Portal[16];
}

public sealed partial class NavMeshData
{
    internal const int TileShift = 16,
        PolygonMask = 0xffff;

    // Portals that aren't sorted by polygon yet.
    Portal[] linked = new Portal[64];
    int[] linkedOwners = new int[64];
    int linkedCount;

    /// <summary>
    /// Portals store polygon indices of the neighbour, so a tile has to be linked again when a
    /// neighbour is replaced, even if its own content stayed. The column tests keep the ends of a
    /// row from pairing with the next row.
    /// </summary>
    bool HasChangedNeighbour(int index)
    {
        int column = index % columns;
        return column > 0 && isChanged[index - 1]
            || column + 1 < columns && isChanged[index + 1]
            || index >= columns && isChanged[index - columns]
            || index + columns < tiles.Length && isChanged[index + columns];
    }

    void Link(int index)
    {
        var tile = tiles[index];
        var content = tile.content!;
        linkedCount = 0;
        for (int i = 0; i < content.portalCount; i++)
        {
            ref var portal = ref content.portals[i];
            // The cached tile keeps its local target, only this copy gets the tile number: polygon
            // 5 of tile 3 becomes 3 * 65,536 + 5 = 196,613.
            AddLinked(content.portalOwners[i], portal with { target = index << TileShift | portal.target });
        }
        int column = index % columns;
        if (column > 0)
            LinkBorder(content, 0, index - 1);
        if (column + 1 < columns)
            LinkBorder(content, 1, index + 1);
        if (index >= columns)
            LinkBorder(content, 2, index - columns);
        if (index + columns < tiles.Length)
            LinkBorder(content, 3, index + columns);
        SortByOwner(tile, content.polygonCount);
    }

    // Both sides are sorted, so a single pass along the border finds all common parts.
    void LinkBorder(MeshTile content, int side, int neighbour)
    {
        var other = tiles[neighbour].content!;
        var mine = content.borders[side].AsSpan(0, content.borderCounts[side]);
        // Flipping the lowest bit gives the facing side: left 0 and right 1, bottom 2 and top 3.
        var theirs = other.borders[side ^ 1].AsSpan(0, other.borderCounts[side ^ 1]);
        for (int i = 0, j = 0; i < mine.Length && j < theirs.Length; )
        {
            ref var a = ref mine[i];
            ref var b = ref theirs[j];
            int low = Math.Max(a.low, b.low),
                high = Math.Min(a.high, b.high);
            // Spans that don't overlap give a negative length and are dropped here too.
            if (high - low >= Grid.Coarse / 2)
                LinkSpans(a, b, low, high, side, neighbour, content, other);
            if (a.high <= b.high)
                i++;
            else
                j++;
        }
    }

    void LinkSpans(in BorderSpan a, in BorderSpan b, int low, int high, int side, int neighbour, MeshTile content, MeshTile other)
    {
        ref var from = ref content.polygons[a.polygon];
        ref var to = ref other.polygons[b.polygon];
        if (from.area < 0 || to.area < 0)
            return;
        // An end of the common part is a corner only if a span with a corner ends right there. For
        // spans from 0 to 100 and from 40 to 200, only the second one's corner counts at 40.
        bool cornerAtLow = a.cornerAtLow && a.low == low || b.cornerAtLow && b.low == low;
        bool cornerAtHigh = a.cornerAtHigh && a.high == high || b.cornerAtHigh && b.high == high;
        int at =
            side == 0 ? from.minX
            : side == 1 ? from.maxX
            : side == 2 ? from.minZ
            : from.maxZ;
        // Counter-clockwise, the left and the top side run downwards.
        bool isFalling = side is 0 or 3;
        // On the left side, a common part from 100 to 300 gives a at z = 300 and b at z = 100.
        int start = isFalling ? high : low,
            end = isFalling ? low : high;
        bool isUpright = side < 2;
        var portal = new Portal
        {
            ax = isUpright ? at : start,
            az = isUpright ? start : at,
            bx = isUpright ? at : end,
            bz = isUpright ? end : at,
            target = neighbour << TileShift | b.polygon,
            area = (byte)to.area,
            corners = (byte)((isFalling ? cornerAtHigh : cornerAtLow) ? Portal.CornerAtA : 0),
        };
        if (isFalling ? cornerAtLow : cornerAtHigh)
            portal.corners |= Portal.CornerAtB;
        if (Polygon.IsStep(from, to, portal.ax, portal.az, portal.bx, portal.bz, maxStep))
            return;
        AddLinked(a.polygon, portal);
    }

    void AddLinked(int owner, in Portal portal)
    {
        if (linkedCount == linked.Length)
        {
            Array.Resize(ref linked, linkedCount * 2);
            Array.Resize(ref linkedOwners, linkedCount * 2);
        }
        linkedOwners[linkedCount] = owner;
        linked[linkedCount++] = portal;
    }

    void SortByOwner(PlacedTile tile, int polygonCount)
    {
        if (tile.firstPortal.Length < polygonCount + 2)
            tile.firstPortal = new int[Math.Max(polygonCount + 2, tile.firstPortal.Length * 2)];
        if (tile.portals.Length < linkedCount)
            tile.portals = new Portal[Math.Max(linkedCount, tile.portals.Length * 2)];
        // Counted one index higher, so that the sums are the first indices once all portals have been inserted.
        var first = tile.firstPortal;
        Array.Clear(first, 0, polygonCount + 2);
        for (int i = 0; i < linkedCount; i++)
            first[linkedOwners[i] + 2]++;
        for (int i = 2; i < polygonCount + 2; i++)
            first[i] += first[i - 1];
        // With two polygons and the owners 1, 0, 1, first is 0, 0, 1, 3 before this loop and 0, 1,
        // 3, 3 after it: polygon 0 has portal 0, polygon 1 has portals 1 and 2.
        for (int i = 0; i < linkedCount; i++)
            tile.portals[first[linkedOwners[i] + 1]++] = linked[i];
    }
}
