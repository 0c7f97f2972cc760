namespace Hollin.Navigation;

/// <summary>
/// Splits a square of ground into convex polygons. It starts with the whole square and cuts out one outline after the other: each side of an outline
/// splits the polygons that the outline overlaps, and those that remain inside at the end get the outline's area. Two polygons are neighbours if they lie
/// on both sides of the same cut.
/// </summary>
sealed partial class TileBuilder
{
    const int Nothing = -1;

    // Passages narrower than 1/128 of a world unit are closed.
    const int MinPortal = 8;

    struct Vertex
    {
        public int x,
            z;

        /// <summary>
        /// The cut that created the side from here to the next vertex: twice its number, plus 1 on the inner side. Negative for the tile's border.
        /// </summary>
        public int cut;
    }

    struct Piece
    {
        public int first,
            count;
        public int minX,
            minZ,
            maxX,
            maxZ;
        public int area,
            heightFrom;
    }

    [ThreadStatic]
    static TileBuilder? builder;

    /// <summary>The thread's own builder. It reuses its buffers but keeps no data between tiles.</summary>
    public static TileBuilder ofThread => builder ??= new TileBuilder();

    /// <summary>A buffer for the caller's list of outlines.</summary>
    public int[] picked = new int[64];

    Vertex[] vertices = new Vertex[512];
    int vertexCount;
    Piece[] pieces = new Piece[64];
    int pieceCount;
    bool[] cutRunsAlongX = new bool[64];
    int cutCount;
    long[] distances = new long[64];

    float maxStep;
    bool isWide;
    int minX,
        minZ,
        maxX,
        maxZ;

    /// <param name="picked">The outlines that touch the tile, in an order that depends only on their content.</param>
    public void Build(
        int minX,
        int minZ,
        int maxX,
        int maxZ,
        OutlineSet outlines,
        ReadOnlySpan<int> picked,
        bool isWide,
        float minRegionArea,
        float maxStep,
        MeshTile result
    )
    {
        this.minX = minX;
        this.minZ = minZ;
        this.maxX = maxX;
        this.maxZ = maxZ;
        (this.isWide, this.maxStep) = (isWide, maxStep);
        vertexCount = pieceCount = cutCount = 0;
        AddWholeTile();
        CollectCorners(outlines, picked);
        if (isExact)
            CutOutRectangles(outlines, picked);
        else
            foreach (int i in picked)
                CutOut(outlines, i);

        result.Clear();
        for (int i = 0; i < pieceCount; i++)
            if (pieces[i].area != Nothing)
                Finish(pieces[i], outlines, result);
        Connect(result);
        if (minRegionArea > 0f && result.polygonCount > 1)
            CloseSmallRegions((double)minRegionArea * Grid.Scale * Grid.Scale, result);
    }

    void AddWholeTile()
    {
        vertices[0] = new Vertex
        {
            x = minX,
            z = minZ,
            cut = -3,
        };
        vertices[1] = new Vertex
        {
            x = maxX,
            z = minZ,
            cut = -2,
        };
        vertices[2] = new Vertex
        {
            x = maxX,
            z = maxZ,
            cut = -4,
        };
        vertices[3] = new Vertex
        {
            x = minX,
            z = maxZ,
            cut = -1,
        };
        vertexCount = 4;
        pieces[0] = new Piece
        {
            count = 4,
            minX = minX,
            minZ = minZ,
            maxX = maxX,
            maxZ = maxZ,
            area = Nothing,
        };
        pieceCount = 1;
    }

    void CutOut(OutlineSet outlines, int index)
    {
        ref var outline = ref outlines.items[index];
        var points = outlines.points.AsSpan(outline.first, outline.count);
        int before = pieceCount;
        for (int i = 0; i < before; i++)
        {
            ref var piece = ref pieces[i];
            if (piece.area == Nothing && (outline.isObstacle || outline.paintsOnly))
                continue;
            if (outline.minX >= piece.maxX || outline.maxX <= piece.minX || outline.minZ >= piece.maxZ || outline.maxZ <= piece.minZ)
                continue;
            if (!Overlap(piece, points) || !Isolate(i, points))
                continue;
            if (outline.isObstacle)
                pieces[i].area = Nothing;
            else
                Paint(ref pieces[i], outlines, index);
        }
    }

    static void Paint(ref Piece piece, OutlineSet outlines, int index)
    {
        ref var outline = ref outlines.items[index];
        if (piece.area == Nothing && outline.paintsOnly)
            return;
        if (piece.area == Nothing || !outline.paints)
            piece.heightFrom = index;
        piece.area = outline.area;
    }

    /// <summary>Returns the number of the outer side. The inner side has the next one.</summary>
    int AddCut(bool alongX)
    {
        if (cutCount == cutRunsAlongX.Length)
            Array.Resize(ref cutRunsAlongX, cutCount * 2);
        cutRunsAlongX[cutCount] = alongX;
        return cutCount++ * 2;
    }

    // Two convex shapes don't overlap if a side of one of them separates them.
    bool Overlap(in Piece piece, ReadOnlySpan<int2> points)
    {
        var corners = vertices.AsSpan(piece.first, piece.count);
        var a = points[^1];
        foreach (var b in points)
        {
            long tolerance = Grid.Tolerance(a, b);
            bool apart = true;
            foreach (ref var v in corners)
                if (Grid.Side(a, b, v.x, v.z) > tolerance)
                {
                    apart = false;
                    break;
                }
            if (apart)
                return false;
            a = b;
        }
        var from = new int2(corners[^1].x, corners[^1].z);
        foreach (ref var v in corners)
        {
            var to = new int2(v.x, v.z);
            long tolerance = Grid.Tolerance(from, to);
            bool apart = true;
            foreach (var p in points)
                if (Grid.Side(from, to, p.x, p.y) > tolerance)
                {
                    apart = false;
                    break;
                }
            if (apart)
                return false;
            from = to;
        }
        return true;
    }

    // Cuts off everything outside of the outline. Returns false if nothing is left inside. PERF: cuts along the map's longer side first. Most paths go in
    // that direction and then cross half as many polygons.
    bool Isolate(int piece, ReadOnlySpan<int2> points) => CutAll(piece, points, alongX: isWide) && CutAll(piece, points, alongX: !isWide);

    bool CutAll(int piece, ReadOnlySpan<int2> points, bool alongX)
    {
        var a = points[^1];
        foreach (var b in points)
        {
            if (Math.Abs(b.x - a.x) >= Math.Abs(b.y - a.y) == alongX && !Cut(piece, a, b))
                return false;
            a = b;
        }
        return true;
    }

    // Keeps the part to the left of the line and adds the other one as a new polygon. Returns false if nothing is on the left.
    bool Cut(int index, int2 a, int2 b)
    {
        var piece = pieces[index];
        if (piece.count > distances.Length)
            distances = new long[piece.count * 2];
        long tolerance = Grid.Tolerance(a, b);
        bool anyInside = false,
            anyOutside = false;
        for (int i = 0; i < piece.count; i++)
        {
            ref var v = ref vertices[piece.first + i];
            long side = Grid.Side(a, b, v.x, v.z);
            if (side > tolerance)
                anyInside = true;
            else if (side < -tolerance)
                anyOutside = true;
            else
                side = 0;
            distances[i] = side;
        }
        if (!anyOutside || !anyInside)
            return anyInside;

        int cut = AddCut(Math.Abs(b.x - a.x) >= Math.Abs(b.y - a.y));
        int room = piece.count + 4;
        if (vertexCount + 2 * room > vertices.Length)
            Array.Resize(ref vertices, Math.Max(vertices.Length * 2, vertexCount + 2 * room));
        int inner = vertexCount,
            outer = vertexCount + room,
            innerCount = 0,
            outerCount = 0;
        for (int i = 0; i < piece.count; i++)
        {
            int next = i + 1 == piece.count ? 0 : i + 1;
            var v = vertices[piece.first + i];
            long side = distances[i],
                nextSide = distances[next];
            if (side >= 0 && innerCount < room)
                vertices[inner + innerCount++] = v with { cut = side == 0 && nextSide < 0 ? cut + 1 : v.cut };
            if (side <= 0 && outerCount < room)
                vertices[outer + outerCount++] = v with { cut = side == 0 && nextSide > 0 ? cut : v.cut };
            if (side > 0 && nextSide < 0 || side < 0 && nextSide > 0)
            {
                var w = vertices[piece.first + next];
                var crossing = new Vertex { x = Between(v.x, w.x, side, nextSide), z = Between(v.z, w.z, side, nextSide) };
                if (innerCount < room)
                    vertices[inner + innerCount++] = crossing with { cut = side > 0 ? cut + 1 : v.cut };
                if (outerCount < room)
                    vertices[outer + outerCount++] = crossing with { cut = side < 0 ? cut : v.cut };
            }
        }
        vertexCount += 2 * room;
        if (pieceCount == pieces.Length)
            Array.Resize(ref pieces, pieceCount * 2);
        pieces[pieceCount] = piece with { first = outer, count = outerCount };
        FindExtent(ref pieces[pieceCount++]);
        pieces[index].first = inner;
        pieces[index].count = innerCount;
        FindExtent(ref pieces[index]);
        return true;
    }

    // The rounded point where a side crosses the cut. If the side runs along x or z, the other coordinate stays exact.
    static int Between(int from, int to, long side, long nextSide)
    {
        if (from == to)
            return from;
        long whole = Math.Abs(side) + Math.Abs(nextSide);
        long part = (to - from) * Math.Abs(side) * 2 + whole;
        long quotient = part / (2 * whole);
        return from + (int)(part < 0 && part % (2 * whole) != 0 ? quotient - 1 : quotient);
    }

    void FindExtent(ref Piece piece)
    {
        piece.minX = piece.minZ = int.MaxValue;
        piece.maxX = piece.maxZ = int.MinValue;
        for (int i = piece.first; i < piece.first + piece.count; i++)
        {
            ref var v = ref vertices[i];
            piece.minX = Math.Min(piece.minX, v.x);
            piece.minZ = Math.Min(piece.minZ, v.z);
            piece.maxX = Math.Max(piece.maxX, v.x);
            piece.maxZ = Math.Max(piece.maxZ, v.z);
        }
    }

    void Finish(in Piece piece, OutlineSet outlines, MeshTile result)
    {
        ref var ground = ref outlines.items[piece.heightFrom];
        if (result.polygonCount == result.polygons.Length)
            Array.Resize(ref result.polygons, result.polygonCount * 2);
        if (result.vertexCount + piece.count > result.vertices.Length)
            Array.Resize(ref result.vertices, Math.Max(result.vertices.Length * 2, result.vertexCount + piece.count));
        int owner = result.polygonCount++;
        result.polygons[owner] = new Polygon
        {
            first = result.vertexCount,
            count = piece.count,
            minX = piece.minX,
            minZ = piece.minZ,
            maxX = piece.maxX,
            maxZ = piece.maxZ,
            area = piece.area,
            height = ground.height,
            slopeX = ground.slopeX,
            slopeZ = ground.slopeZ,
        };
        for (int i = 0; i < piece.count; i++)
        {
            ref var v = ref vertices[piece.first + i];
            result.vertices[result.vertexCount++] = new int2(v.x, v.z);
        }
    }
}
