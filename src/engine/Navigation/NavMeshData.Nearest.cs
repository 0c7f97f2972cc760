/*
 * Finds the polygon under or nearest to a point, by horizontal distance in grid steps, with the
 * height only as a limit. Nearest first tries IsOn on the tile at the point, then SearchTile goes
 * through rings of tiles and keeps the best candidate in one Hit until CanBeNearer rules out the
 * next ring. NearestOnPolygon does the geometry for SearchTile and for ClampTo, which moves a
 * point into a known polygon. FindPortal reads the portals that Link has sorted by polygon.
 */
namespace Hollin.Navigation;

public sealed partial class NavMeshData
{
    /// <summary>
    /// The distance is squared and, like x and z, in grid steps, while y is a height on the same
    /// scale as the given point's.
    /// </summary>
    struct Hit
    {
        public double distance,
            x,
            z;
        public float y;
        public int polygon;
    }

    /// <summary>
    /// The point of the mesh nearest to <paramref name="point"/> within the half extents, in an allowed area and, if regions are given, in that region.
    /// Searches rings of tiles around the point until no nearer one is possible.
    /// </summary>
    internal bool Nearest(float3 point, float3 halfExtents, int areaMask, Regions? regions, int region, out float3 found, out int polygon)
    {
        found = point;
        polygon = -1;
        double x = (double)point.x * Grid.Scale,
            z = (double)point.z * Grid.Scale;
        // The negated comparison also rejects NaN, and the limit keeps the casts to int below in
        // range.
        if (!(Math.Abs(x) < 1e9 && Math.Abs(z) < 1e9) || !isBaked)
            return false;
        // A point outside the map starts at the closest border tile.
        int column = Math.Clamp((int)Math.Floor((x - minX) / tileSide), 0, columns - 1);
        int row = Math.Clamp((int)Math.Floor((z - minZ) / tileSide), 0, rows - 1);
        if (regions is null && IsOn(row * columns + column, x, z, point.y, halfExtents.y, areaMask, out float height, out polygon))
        {
            found = new float3(point.x, height, point.z);
            return true;
        }
        double reachX = (double)halfExtents.x * Grid.Scale,
            reachZ = (double)halfExtents.z * Grid.Scale;
        // Nothing within the half extents is farther than reachX * reachX + reachZ * reachZ, so
        // the added 1 lets even a corner of that range pass the strict comparison. The same value
        // ends the search once the rings are out of reach.
        var hit = new Hit { distance = reachX * reachX + reachZ * reachZ + 1, polygon = -1 };
        int rings = Math.Max(Math.Max(column, columns - 1 - column), Math.Max(row, rows - 1 - row));
        for (int ring = 0; ring <= rings; ring++)
        {
            if (ring > 0 && !CanBeNearer(ring, column, row, x, z, hit.distance))
                break;
            for (int r = Math.Max(0, row - ring); r <= Math.Min(rows - 1, row + ring); r++)
            {
                // Only the outer ring: complete first and last rows, and the ends of those in between.
                int step = Math.Abs(r - row) == ring ? 1 : Math.Max(1, ring * 2);
                // In ring 2, a row in between has step 4 and visits only column - 2 and column +
                // 2. As uint, a negative column becomes a huge number, so one comparison covers
                // both edges of the map.
                for (int c = column - ring; c <= column + ring; c += step)
                    if ((uint)c < (uint)columns)
                        SearchTile(r * columns + c, x, z, point.y, reachX, reachZ, halfExtents.y, areaMask, regions, region, ref hit);
            }
        }
        if (hit.polygon < 0)
            return false;
        polygon = hit.polygon;
        // A point on the mesh is returned unchanged, bit for bit.
        found = hit.distance == 0 ? new float3(point.x, hit.y, point.z) : new float3((float)(hit.x / Grid.Scale), hit.y, (float)(hit.z / Grid.Scale));
        return true;
    }

    // PERF: most points lie on the mesh. This test takes a quarter of the time of the search by distance.
    bool IsOn(int index, double x, double z, float y, float reachY, int areaMask, out float height, out int found)
    {
        var content = tiles[index].content!;
        int wholeX = (int)Math.Floor(x),
            wholeZ = (int)Math.Floor(z);
        var polygons = content.polygons.AsSpan(0, content.polygonCount);
        for (int i = 0; i < polygons.Length; i++)
        {
            ref var polygon = ref polygons[i];
            if (wholeX < polygon.minX || wholeX > polygon.maxX || wholeZ < polygon.minZ || wholeZ > polygon.maxZ)
                continue;
            // The sign of the area has to be tested before the mask: C# uses only the lowest five
            // bits of a shift count, so an area of -1 would read bit 31.
            if (polygon.area < 0 || (areaMask >> polygon.area & 1) == 0 || !IsInside(content.vertices.AsSpan(polygon.first, polygon.count), x, z))
                continue;
            height = polygon.HeightAt(x, z);
            if (!(math.abs(height - y) <= reachY))
                continue;
            found = index << TileShift | i;
            return true;
        }
        height = y;
        found = -1;
        return false;
    }

    /// <summary>
    /// The corners run counter-clockwise, so a negative cross product puts the point to the right
    /// of a side and thus outside. A point exactly on a side counts as inside.
    /// </summary>
    static bool IsInside(ReadOnlySpan<int2> corners, double x, double z)
    {
        var a = corners[^1];
        foreach (var b in corners)
        {
            if ((b.x - a.x) * (z - a.y) - (b.y - a.y) * (x - a.x) < 0)
                return false;
            a = b;
        }
        return true;
    }

    /// <summary>
    /// The tiles searched so far form a block that ends ring - 1 tiles from the start tile. Nothing
    /// beyond it is closer than its nearest edge: if that is 300 steps away, a hit with a squared
    /// distance of 90,000 or less ends the search. For a point outside the block the gap is 0,
    /// which rules nothing out.
    /// </summary>
    bool CanBeNearer(int ring, int column, int row, double x, double z, double distance)
    {
        double left = x - (minX + (column - ring + 1) * (double)tileSide),
            right = minX + (column + ring) * (double)tileSide - x;
        double bottom = z - (minZ + (row - ring + 1) * (double)tileSide),
            top = minZ + (row + ring) * (double)tileSide - z;
        double gap = Math.Max(0, Math.Min(Math.Min(left, right), Math.Min(bottom, top)));
        return gap * gap < distance;
    }

    void SearchTile(int index, double x, double z, float y, double reachX, double reachZ, float reachY, int areaMask, Regions? regions, int region, ref Hit hit)
    {
        var content = tiles[index].content!;
        for (int i = 0; i < content.polygonCount; i++)
        {
            ref var polygon = ref content.polygons[i];
            double gapX = Math.Max(0, Math.Max(polygon.minX - x, x - polygon.maxX)),
                gapZ = Math.Max(0, Math.Max(polygon.minZ - z, z - polygon.maxZ));
            // The bounding box is never farther away than the polygon itself, so this saves the
            // exact test. At equal distances the polygon found first stays.
            if (gapX * gapX + gapZ * gapZ >= hit.distance || gapX > reachX || gapZ > reachZ)
                continue;
            if (polygon.area < 0 || (areaMask >> polygon.area & 1) == 0)
                continue;
            if (regions is not null && RegionOf(regions, index << TileShift | i) != region)
                continue;
            double distance = NearestOnPolygon(content.vertices.AsSpan(polygon.first, polygon.count), x, z, out double nearX, out double nearZ);
            if (distance >= hit.distance || Math.Abs(nearX - x) > reachX || Math.Abs(nearZ - z) > reachZ)
                continue;
            float height = polygon.HeightAt(nearX, nearZ);
            if (!(math.abs(height - y) <= reachY))
                continue;
            hit = new Hit
            {
                distance = distance,
                x = nearX,
                z = nearZ,
                y = height,
                polygon = index << TileShift | i,
            };
        }
    }

    /// <summary>Squared distance in steps; 0 inside the polygon.</summary>
    internal static double NearestOnPolygon(ReadOnlySpan<int2> corners, double x, double z, out double nearX, out double nearZ)
    {
        nearX = x;
        nearZ = z;
        double best = double.MaxValue;
        var a = corners[^1];
        foreach (var b in corners)
        {
            double sideX = b.x - a.x,
                sideZ = b.y - a.y,
                toX = x - a.x,
                toZ = z - a.y;
            // Only sides that have the point on their outer side are measured; if there are none,
            // best stays untouched and the point is inside. A side of length 0 gives 0 here and
            // never reaches the division below.
            if (sideX * toZ - sideZ * toX < 0)
            {
                // For the square from 0 to 10 and the point (13, 14), the right side gives 1.4,
                // clamped to 1. The foot is the corner (10, 10) and the squared distance 9 + 16 =
                // 25.
                double along = Math.Clamp((sideX * toX + sideZ * toZ) / (sideX * sideX + sideZ * sideZ), 0, 1);
                double footX = a.x + sideX * along,
                    footZ = a.y + sideZ * along;
                double distance = (footX - x) * (footX - x) + (footZ - z) * (footZ - z);
                if (distance < best)
                {
                    best = distance;
                    nearX = footX;
                    nearZ = footZ;
                }
            }
            a = b;
        }
        return best == double.MaxValue ? 0 : best;
    }

    /// <summary>
    /// The polygon number has to belong to the current version. A point that is already inside
    /// keeps its x and z and only gets the height of the polygon.
    /// </summary>
    internal float3 ClampTo(int polygon, float3 point)
    {
        ref var at = ref PolygonAt(polygon);
        var corners = TileOf(polygon).content!.vertices.AsSpan(at.first, at.count);
        double x = (double)point.x * Grid.Scale,
            z = (double)point.z * Grid.Scale;
        return NearestOnPolygon(corners, x, z, out double nearX, out double nearZ) == 0
            ? new float3(point.x, at.HeightAt(x, z), point.z)
            : new float3((float)(nearX / Grid.Scale), at.HeightAt(nearX, nearZ), (float)(nearZ / Grid.Scale));
    }

    /// <summary>
    /// Both heights come from the plane of the polygon that is left, so the way back can give other
    /// heights for the same ends.
    /// </summary>
    internal bool FindPortal(int from, int to, out float3 left, out float3 right)
    {
        var tile = TileOf(from);
        int at = from & PolygonMask;
        for (int i = tile.firstPortal[at]; i < tile.firstPortal[at + 1]; i++)
        {
            ref var portal = ref tile.portals[i];
            if (portal.target != to)
                continue;
            ref var polygon = ref PolygonAt(from);
            left = new float3(Grid.ToWorld(portal.bx), polygon.HeightAt(portal.bx, portal.bz), Grid.ToWorld(portal.bz));
            right = new float3(Grid.ToWorld(portal.ax), polygon.HeightAt(portal.ax, portal.az), Grid.ToWorld(portal.az));
            return true;
        }
        left = right = default;
        return false;
    }
}
