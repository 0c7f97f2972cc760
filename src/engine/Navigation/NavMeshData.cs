namespace Hollin.Navigation;

/// <summary>
/// A navigation mesh. The same sources give the same polygons on every machine, whatever their order and whatever the mesh was before. The map is divided
/// into square tiles. An update only builds the tiles whose outlines have changed, and caches the old ones, because their outlines often return, for
/// example after a rollback. Must not be updated while another thread searches.
/// </summary>
public sealed partial class NavMeshData
{
    const int MaxKeptTiles = 1024,
        TilesPerTurn = 4;

    // Smaller tiles are faster to build and slower to search.
    const float MinTileSide = 20f;

    NavMeshSettings settings;
    Bounds bounds;
    bool isBaked;
    int minX,
        minZ,
        maxX,
        maxZ,
        tileSide;
    int columns,
        rows;
    PlacedTile[] tiles = [];

    NavMeshSource[] sources = [];

    /// <summary>Number of outlines up to and including source i.</summary>
    int[] outlinesUpTo = [];
    int sourceCount;
    readonly OutlineSet outlines = new();
    float groundBottom,
        groundTop;
    ulong[] tileHashes = [],
        tileHashes2 = [];

    readonly Dictionary<(int tile, ulong hash, ulong hash2), MeshTile> kept = [];
    readonly Stack<MeshTile> spare = [];
    int[] missingTiles = new int[16];
    int missingTileCount;
    bool[] isChanged = [];
    long updates;

    NavMeshData() { }

    public int agentType => settings.agentType;

    /// <summary>Increases with every update that changes the mesh. Polygons of an earlier version are invalid.</summary>
    public int version { get; private set; }

    /// <summary>Creates a mesh of everything within <paramref name="bounds"/>, of which only x and z are used.</summary>
    public static NavMeshData Bake(in NavMeshSettings settings, ReadOnlySpan<NavMeshSource> sources, in Bounds bounds)
    {
        var data = new NavMeshData();
        data.Update(settings, sources, bounds);
        return data;
    }

    /// <summary>Updates the mesh to the same state that <see cref="Bake"/> would create. Returns whether anything has changed.</summary>
    public bool Update(in NavMeshSettings settings, ReadOnlySpan<NavMeshSource> sources, in Bounds bounds)
    {
        bool isNewLayout = !isBaked || settings != this.settings || bounds != this.bounds;
        if (isNewLayout)
            LayOut(settings, bounds);
        TakeSources(sources);
        HashTiles();

        updates++;
        bool anyChanged = false;
        for (int i = 0; i < tiles.Length; i++)
        {
            var current = tiles[i].content;
            isChanged[i] = current is null || current.hash != tileHashes[i] || current.hash2 != tileHashes2[i];
            if (!isChanged[i])
                continue;
            Place(i);
            anyChanged = true;
        }
        if (!anyChanged)
            return false;
        MakeTiles();
        for (int i = 0; i < tiles.Length; i++)
            if (isChanged[i] || HasChangedNeighbour(i))
                Link(i);
        version++;
        return true;
    }

    /// <summary>Creates a copy that can be updated independently.</summary>
    public NavMeshData Copy()
    {
        var copy = new NavMeshData();
        if (isBaked)
            copy.Update(settings, sources.AsSpan(0, sourceCount), bounds);
        return copy;
    }

    /// <summary>Converts the mesh to triangles for drawing, with three indices and one area for each.</summary>
    public void Triangulate(List<float3> vertices, List<int> indices, List<int> areas)
    {
        foreach (var tile in tiles)
            for (int i = 0; i < tile.content!.polygonCount; i++)
            {
                ref var polygon = ref tile.content.polygons[i];
                if (polygon.area < 0)
                    continue;
                int first = vertices.Count;
                foreach (var v in tile.content.vertices.AsSpan(polygon.first, polygon.count))
                    vertices.Add(new float3(Grid.ToWorld(v.x), polygon.HeightAt(v.x, v.y), Grid.ToWorld(v.y)));
                for (int k = 2; k < polygon.count; k++)
                {
                    // Clockwise when seen from above, so that the triangles face up.
                    indices.Add(first);
                    indices.Add(first + k);
                    indices.Add(first + k - 1);
                    areas.Add(polygon.area);
                }
            }
    }

    public override string ToString()
    {
        int polygons = 0;
        foreach (var tile in tiles)
            polygons += tile.content!.polygonCount;
        return $"navigation mesh of {polygons} polygons in {columns} x {rows} tiles, agent type {agentType}";
    }

    void LayOut(in NavMeshSettings settings, in Bounds bounds)
    {
        (this.settings, this.bounds) = (settings, bounds);
        isBaked = true;
        minX = Grid.Snap((double)bounds.min.x * Grid.Scale);
        minZ = Grid.Snap((double)bounds.min.z * Grid.Scale);
        maxX = Math.Max(minX + Grid.Coarse, Grid.Snap((double)bounds.max.x * Grid.Scale));
        maxZ = Math.Max(minZ + Grid.Coarse, Grid.Snap((double)bounds.max.z * Grid.Scale));
        float side = math.max(MinTileSide, settings.tileSize * settings.voxelSize);
        tileSide = Math.Max(Grid.Coarse, Grid.Snap((double)side * Grid.Scale));
        columns = (maxX - minX + tileSide - 1) / tileSide;
        rows = (maxZ - minZ + tileSide - 1) / tileSide;
        tiles = new PlacedTile[columns * rows];
        for (int i = 0; i < tiles.Length; i++)
            tiles[i] = new PlacedTile();
        tileHashes = new ulong[tiles.Length];
        tileHashes2 = new ulong[tiles.Length];
        isChanged = new bool[tiles.Length];
        kept.Clear();
        sourceCount = 0;
        outlines.Truncate(0);
    }

    // A source keeps its outlines if the same one was at this index in the last update.
    void TakeSources(ReadOnlySpan<NavMeshSource> given)
    {
        int same = 0;
        while (same < given.Length && same < sourceCount && sources[same].IsSame(given[same]))
            same++;
        if (given.Length > sources.Length)
        {
            Array.Resize(ref sources, Math.Max(given.Length, sources.Length * 2));
            Array.Resize(ref outlinesUpTo, sources.Length);
        }
        if (sourceCount > given.Length)
            Array.Clear(sources, given.Length, sourceCount - given.Length);
        outlines.Truncate(same == 0 ? 0 : outlinesUpTo[same - 1]);
        for (int i = same; i < given.Length; i++)
        {
            sources[i] = given[i];
            outlines.Add(given[i], settings);
            outlinesUpTo[i] = outlines.count;
        }
        sourceCount = given.Length;

        groundBottom = float.MaxValue;
        groundTop = float.MinValue;
        foreach (ref var outline in outlines.items.AsSpan(0, outlines.count))
            if (!outline.isObstacle && !outline.paints)
            {
                groundBottom = math.min(groundBottom, outline.bottom);
                groundTop = math.max(groundTop, outline.top);
            }
        if (groundBottom > groundTop)
            (groundBottom, groundTop) = (float.MinValue, float.MaxValue);
    }

    float maxStep => settings.climb + settings.voxelSize;

    // Obstacles that are too high above the ground, or below it, don't count.
    bool AffectsGround(in Outline outline) => !outline.isObstacle || outline.top >= groundBottom && outline.bottom <= groundTop + settings.height;

    void HashTiles()
    {
        Array.Clear(tileHashes);
        Array.Clear(tileHashes2);
        foreach (ref var outline in outlines.items.AsSpan(0, outlines.count))
        {
            if (!AffectsGround(outline) || outline.maxX < minX || outline.maxZ < minZ || outline.minX > maxX || outline.minZ > maxZ)
                continue;
            int left = Math.Max(0, (outline.minX - minX - 1) / tileSide),
                right = Math.Min(columns - 1, (outline.maxX - minX) / tileSide);
            int bottom = Math.Max(0, (outline.minZ - minZ - 1) / tileSide),
                top = Math.Min(rows - 1, (outline.maxZ - minZ) / tileSide);
            for (int row = bottom; row <= top; row++)
            for (int column = left; column <= right; column++)
            {
                tileHashes[row * columns + column] += outline.hash;
                tileHashes2[row * columns + column] += outline.hash2;
            }
        }
    }

    void Place(int index)
    {
        var old = tiles[index].content;
        if (old is not null)
            old.placed--;
        var key = (index, tileHashes[index], tileHashes2[index]);
        if (!kept.TryGetValue(key, out var tile))
        {
            if (kept.Count >= MaxKeptTiles + tiles.Length)
                ForgetOldTiles();
            tile = spare.Count > 0 ? spare.Pop() : new MeshTile();
            kept.Add(key, tile);
            if (missingTileCount == missingTiles.Length)
                Array.Resize(ref missingTiles, missingTileCount * 2);
            missingTiles[missingTileCount++] = index;
        }
        tile.placed++;
        tile.lastUsed = updates;
        tiles[index].content = tile;
    }

    // Each tile only depends on the outlines, so any thread can build it.
    void MakeTiles()
    {
        var job = new MakeTile(this);
        Weft.For(missingTileCount, TilesPerTurn, ref job);
        missingTileCount = 0;
    }

    readonly struct MakeTile(NavMeshData data) : IWeftJob
    {
        public void Execute(int index) => data.Make(data.missingTiles[index]);
    }

    void Make(int index)
    {
        var tile = tiles[index].content!;
        tile.hash = tileHashes[index];
        tile.hash2 = tileHashes2[index];
        int left = minX + index % columns * tileSide,
            bottom = minZ + index / columns * tileSide;
        int right = Math.Min(left + tileSide, maxX),
            top = Math.Min(bottom + tileSide, maxZ);
        var builder = TileBuilder.ofThread;
        ref int[] picked = ref builder.picked;
        int count = 0;
        for (int i = 0; i < outlines.count; i++)
        {
            ref var outline = ref outlines.items[i];
            if (outline.minX > right || outline.maxX < left || outline.minZ > top || outline.maxZ < bottom || !AffectsGround(outline))
                continue;
            if (count == picked.Length)
                Array.Resize(ref picked, count * 2);
            int at = count++;
            for (; at > 0 && Compare(outline, outlines.items[picked[at - 1]]) < 0; at--)
                picked[at] = picked[at - 1];
            picked[at] = i;
        }
        bool isWide = maxX - minX >= maxZ - minZ;
        builder.Build(left, bottom, right, top, outlines, picked.AsSpan(0, count), isWide, settings.minRegionArea, maxStep, tile);
    }

    // Ground comes first, then areas that are painted on it, then obstacles. Where two grounds overlap, the higher one wins, then the one with the higher
    // area number.
    static int Compare(in Outline a, in Outline b)
    {
        int order = Layer(a).CompareTo(Layer(b));
        if (order == 0 && !a.isObstacle)
            order = a.top != b.top ? a.top.CompareTo(b.top) : a.area.CompareTo(b.area);
        if (order == 0)
            order = a.minX != b.minX ? a.minX.CompareTo(b.minX) : a.minZ.CompareTo(b.minZ);
        return order != 0 ? order : a.hash.CompareTo(b.hash);
    }

    static int Layer(in Outline outline) =>
        outline.isObstacle ? 2
        : outline.paints ? 1
        : 0;

    // Removes half of the cached tiles that aren't used now, those that were unused for longest. This never affects the mesh.
    void ForgetOldTiles()
    {
        long oldest = long.MaxValue;
        foreach (var tile in kept.Values)
            if (tile.placed == 0)
                oldest = Math.Min(oldest, tile.lastUsed);
        long limit = oldest + (updates - oldest) / 2;
        foreach (var (key, tile) in kept)
            if (tile.placed == 0 && tile.lastUsed <= limit)
            {
                kept.Remove(key);
                spare.Push(tile);
            }
    }
}
