/*
 * Splits the mesh into numbered regions of polygons connected by portals and links, separately for
 * each area mask. RegionsFor returns a kept result of the current version or makes one: it numbers
 * the polygons, places the links on the mesh and has Fill flood one region after another through
 * Flood and Visit. These steps share firstOfTile, foundLinks and open, so they run under
 * searchLock, with Fill last. RegionOf and currentLinks only read what is there, so after a change
 * of version RegionsFor has to be called before them.
 */
namespace Hollin.Navigation;

/// <summary>Tells which polygons can be reached from each other, for one area mask.</summary>
sealed class Regions
{
    public int areaMask,
        version = -1;
    /// <summary>
    /// Indexed by the polygon's place among those of the whole map, see NumberPolygons. Regions
    /// count from 1, because 0 marks a polygon that Fill hasn't reached yet.
    /// </summary>
    public int[] regionOf = [];
}

public sealed partial class NavMeshData
{
    internal const int LinkTile = 0x7fff;

    readonly Regions[] regions = [new(), new(), new(), new()];
    int oldestRegions;
    int[] firstOfTile = [];
    int[] open = new int[64];
    readonly Lock searchLock = new();

    readonly List<NavMeshLink?> links = [];
    FoundLink[] foundLinks = [];
    int foundVersion = -1;

    /// <summary>Returns an id for <see cref="RemoveLink"/>.</summary>
    public int AddLink(in NavMeshLink link)
    {
        links.Add(link);
        version++;
        return links.Count - 1;
    }

    public void RemoveLink(int number)
    {
        // Emptying the entry instead of removing it keeps the ids of the other links valid.
        links[number] = null;
        version++;
    }

    internal ReadOnlySpan<FoundLink> currentLinks => foundLinks;

    internal PlacedTile TileOf(int polygon) => tiles[polygon >> TileShift];

    internal ref Polygon PolygonAt(int polygon) => ref tiles[polygon >> TileShift].content!.polygons[polygon & PolygonMask];

    /// <summary>
    /// Only checks the range: a number from an earlier version can pass and stand for a different
    /// polygon.
    /// </summary>
    internal bool Has(int polygon) => polygon >> TileShift < tiles.Length && (polygon & PolygonMask) < tiles[polygon >> TileShift].content!.polygonCount;

    internal int RegionOf(Regions regions, int polygon) => regions.regionOf[firstOfTile[polygon >> TileShift] + (polygon & PolygonMask)];

    /// <summary>Created once for each version of the mesh, by the first search that needs it.</summary>
    internal Regions RegionsFor(int areaMask)
    {
        lock (searchLock)
        {
            foreach (var known in regions)
                if (known.version == version && known.areaMask == areaMask)
                    return known;
            NumberPolygons();
            FindLinks();
            // The entries are refilled in turn, so a fifth mask replaces the one made first,
            // however recently that was used.
            var made = regions[oldestRegions];
            oldestRegions = (oldestRegions + 1) % regions.Length;
            (made.version, made.areaMask) = (version, areaMask);
            Fill(made);
            return made;
        }
    }

    void NumberPolygons()
    {
        if (firstOfTile.Length != tiles.Length + 1)
            firstOfTile = new int[tiles.Length + 1];
        // Tiles with 3, 0 and 2 polygons give 0, 3, 3, 5: polygon 1 of tile 2 has place 4, and the
        // last entry is the total.
        for (int i = 0; i < tiles.Length; i++)
            firstOfTile[i + 1] = firstOfTile[i] + tiles[i].content!.polygonCount;
    }

    void FindLinks()
    {
        if (foundVersion == version)
            return;
        foundVersion = version;
        // Removed links still count, so 0 means that there never was a link and foundLinks is
        // still empty.
        if (links.Count == 0)
            return;
        var found = new List<FoundLink>();
        foreach (var entry in links)
        {
            // A link with an end that has no polygon within reach is left out for this version
            // only. It stays in links and is tried again when the version changes.
            if (
                entry is not { } link
                || !Nearest(link.from, new float3(link.reach), -1, null, 0, out var from, out int fromPolygon)
                || !Nearest(link.to, new float3(link.reach), -1, null, 0, out var to, out int toPolygon)
            )
                continue;
            var there = new FoundLink
            {
                from = from,
                to = to,
                fromPolygon = fromPolygon,
                toPolygon = toPolygon,
                area = link.area & 31,
                fromX = (double)from.x * Grid.Scale,
                fromZ = (double)from.z * Grid.Scale,
                toX = (double)to.x * Grid.Scale,
                toZ = (double)to.z * Grid.Scale,
            };
            double x = there.toX - there.fromX,
                z = there.toZ - there.fromZ;
            there.length = Math.Sqrt(x * x + z * z);
            found.Add(there);
            if (link.isTwoWay)
                found.Add(
                    there with
                    {
                        from = to,
                        to = from,
                        fromPolygon = toPolygon,
                        toPolygon = fromPolygon,
                        fromX = there.toX,
                        fromZ = there.toZ,
                        toX = there.fromX,
                        toZ = there.fromZ,
                    }
                );
        }
        foundLinks = [.. found];
    }

    void Fill(Regions made)
    {
        int total = firstOfTile[^1],
            region = 0;
        if (made.regionOf.Length < total)
            made.regionOf = new int[Math.Max(total, made.regionOf.Length * 2)];
        // The array is reused and still holds the regions of an earlier mask or version.
        Array.Clear(made.regionOf, 0, total);
        if (open.Length < total)
            open = new int[made.regionOf.Length];
        for (int tile = 0; tile < tiles.Length; tile++)
        for (int i = 0; i < tiles[tile].content!.polygonCount; i++)
            if (made.regionOf[firstOfTile[tile] + i] == 0)
                Flood(tile << TileShift | i, ++region, made);
    }

    void Flood(int start, int region, Regions made)
    {
        int count = 0;
        Visit(start, region, made, ref count);
        while (count > 0)
        {
            int polygon = open[--count];
            var tile = tiles[polygon >> TileShift];
            int at = polygon & PolygonMask;
            for (int i = tile.firstPortal[at]; i < tile.firstPortal[at + 1]; i++)
                if ((made.areaMask >> tile.portals[i].area & 1) != 0)
                    Visit(tile.portals[i].target, region, made, ref count);
            // One-way links are followed in both directions here, so two polygons of one region
            // needn't have a path both ways. This loop runs over the links once for each polygon
            // taken from the stack.
            foreach (ref var link in foundLinks.AsSpan())
                if ((made.areaMask >> link.area & 1) != 0 && (link.fromPolygon == polygon || link.toPolygon == polygon))
                    Visit(link.fromPolygon == polygon ? link.toPolygon : link.fromPolygon, region, made, ref count);
        }
    }

    /// <summary>
    /// Marks a polygon when it is pushed, not when it is taken off, so each one enters the stack at
    /// most once and open never needs more entries than there are polygons.
    /// </summary>
    void Visit(int polygon, int region, Regions made, ref int count)
    {
        ref int mark = ref made.regionOf[firstOfTile[polygon >> TileShift] + (polygon & PolygonMask)];
        if (mark != 0)
            return;
        mark = region;
        open[count++] = polygon;
    }
}
