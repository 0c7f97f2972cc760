namespace Hollin.Navigation;

/// <summary>The connection from a polygon to a neighbour. Seen from inside the polygon, a is the right end and b the left one.</summary>
struct Portal
{
    public const int CornerAtA = 1,
        CornerAtB = 2;

    public int ax,
        az,
        bx,
        bz;

    /// <summary>The neighbouring polygon: the number of its tile times 65,536 plus its index in the tile.</summary>
    public int target;

    /// <summary>Area of the neighbouring polygon.</summary>
    public byte area;

    /// <summary>The ends at which a path can turn around an obstacle.</summary>
    public byte corners;
}

struct Polygon
{
    public int first,
        count;
    public int minX,
        minZ,
        maxX,
        maxZ;
    public int area;
    public double height,
        slopeX,
        slopeZ;

    public readonly float HeightAt(double x, double z) => (float)(height + slopeX * x + slopeZ * z);

    /// <summary>Whether the height difference between the two polygons, in the middle between the points, is more than an agent can climb.</summary>
    public static bool IsStep(in Polygon a, in Polygon b, int x, int z, int x2, int z2, float maxStep)
    {
        if (a.height == b.height && a.slopeX == b.slopeX && a.slopeZ == b.slopeZ)
            return false;
        double middleX = (x + (double)x2) * 0.5,
            middleZ = (z + (double)z2) * 0.5;
        return math.abs(a.HeightAt(middleX, middleZ) - b.HeightAt(middleX, middleZ)) > maxStep;
    }
}

/// <summary>The part of a tile's border that a polygon touches.</summary>
struct BorderSpan
{
    public int polygon,
        low,
        high;
    public bool cornerAtLow,
        cornerAtHigh;
}

/// <summary>
/// The free ground of one square of the map as convex polygons. It only depends on the outlines that touch the square, so it can be cached and reused
/// whenever the same outlines return.
/// </summary>
sealed class MeshTile
{
    public ulong hash,
        hash2;
    public long lastUsed;
    public int placed;

    public Polygon[] polygons = new Polygon[8];
    public int polygonCount;
    public int2[] vertices = new int2[32];
    public int vertexCount;

    /// <summary>Portals within the tile. Their <see cref="Portal.target"/> is an index in the tile.</summary>
    public Portal[] portals = new Portal[16];
    public int[] portalOwners = new int[16];
    public int portalCount;

    /// <summary>By side: left, right, bottom, top. Each sorted by <see cref="BorderSpan.low"/>.</summary>
    public readonly BorderSpan[][] borders = [new BorderSpan[4], new BorderSpan[4], new BorderSpan[4], new BorderSpan[4]];
    public readonly int[] borderCounts = new int[4];

    public void Clear()
    {
        polygonCount = vertexCount = portalCount = 0;
        Array.Clear(borderCounts);
    }

    public void AddPortal(int owner, Portal portal)
    {
        if (portalCount == portals.Length)
        {
            Array.Resize(ref portals, portalCount * 2);
            Array.Resize(ref portalOwners, portalCount * 2);
        }
        portalOwners[portalCount] = owner;
        portals[portalCount++] = portal;
    }

    public void AddBorder(int side, BorderSpan span)
    {
        ref var list = ref borders[side];
        int n = borderCounts[side]++;
        if (n == list.Length)
            Array.Resize(ref list, n * 2);
        for (; n > 0 && list[n - 1].low > span.low; n--)
            list[n] = list[n - 1];
        list[n] = span;
    }
}
