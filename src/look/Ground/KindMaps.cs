namespace Hollin.Look;

/// <summary>
/// For each kind of ground how much of it there is around a place: the grid, blurred over one cell, so that kinds
/// blend. Kelp, pool, basalt and coral are the four channels of one texture, paving has its own.
/// </summary>
sealed class KindMaps : IDisposable
{
    /// <summary>How far beyond a cell's edge its kind has an influence.</summary>
    public const float blendingCells = 2f;

    // Map width in cells from which half the resolution is enough: its camera is far away.
    const int minLargeWidth = 64;

    static readonly GroundKind[] channels = [GroundKind.Kelp, GroundKind.Pool, GroundKind.Basalt, GroundKind.Coral, GroundKind.Paving];

    static readonly float[] fineSpline = SplineWeights(8),
        coarseSpline = SplineWeights(4);

    readonly float[] spline;
    readonly int texelsPerCell,
        width,
        height;
    readonly Rect area;
    readonly byte[][] shares;
    internal readonly byte[] packedShares;

    /// <param name="before">The same map's before these changes. Null computes all.</param>
    public KindMaps(GroundMap map, KindMaps? before, IReadOnlyList<Rect>? changes)
    {
        int margin = map.surroundings;
        spline = map.width < minLargeWidth ? fineSpline : coarseSpline;
        texelsPerCell = spline.Length / 4;
        (width, height) = ((map.width + 2 * margin) * texelsPerCell, (map.height + 2 * margin) * texelsPerCell);
        area = map.area.Inflate(margin * map.cellSize);
        var cells = WithSurroundings(map);
        shares = [.. channels.Select((_, i) => (byte[]?)before?.shares[i].Clone() ?? new byte[width * height])];
        packedShares = (byte[]?)before?.packedShares.Clone() ?? new byte[width * height * 4];
        foreach (var change in before == null || changes == null ? [area] : changes)
        {
            var (first, end) = TexelsOf(change);
            for (int i = 0; i < channels.Length; i++)
                Blur(cells, channels[i], shares[i], first, end);
            PackChannels(first, end);
        }
    }

    // Made on first use: the shares may come from another thread, textures only from the main one.
    public Texture kinds => field ??= new Texture(width, height, packedShares, name: "ground kinds");
    public Texture paving => field ??= new Texture(width, height, shares[4], TextureFormat.R8, name: "paving");

    /// <summary>Turns a place on the ground into a coordinate of the textures: scale, then offset.</summary>
    public float4 positionToTexture => new(1f / area.width, 1f / area.height, -area.x / area.width, -area.y / area.height);

    /// <summary>From 0 to 1; one half is the border between two kinds.</summary>
    public float ShareOf(GroundKind kind, float2 at)
    {
        var map = shares[Array.IndexOf(channels, kind)];
        float u = math.clamp((at.x - area.x) / area.width * width - 0.5f, 0f, width - 2f);
        float v = math.clamp((at.y - area.y) / area.height * height - 0.5f, 0f, height - 2f);
        int i = (int)v * width + (int)u;
        float a = u - (int)u,
            b = v - (int)v;
        return math.lerp(math.lerp(map[i], map[i + 1], a), math.lerp(map[i + width], map[i + width + 1], a), b) / 255f;
    }

    public void Dispose()
    {
        kinds.Dispose();
        paving.Dispose();
    }

    (int2 first, int2 end) TexelsOf(Rect part)
    {
        var density = new float2(width / area.width, height / area.height);
        return (
            new int2(math.max(0, (int)((part.x - area.x) * density.x)), math.max(0, (int)((part.y - area.y) * density.y))),
            new int2(math.min(width, (int)((part.xMax - area.x) * density.x) + 1), math.min(height, (int)((part.yMax - area.y) * density.y) + 1))
        );
    }

    void PackChannels(int2 first, int2 end)
    {
        for (int y = first.y; y < end.y; y++)
        for (int i = (y * width + first.x) * 4; i < (y * width + end.x) * 4; i++)
            packedShares[i] = shares[i % 4][i / 4];
    }

    // PERF: read once, since cells beyond the map's edge need noise: 0.1 ms in place of 15 ms.
    static GroundKind[] WithSurroundings(GroundMap map)
    {
        int margin = map.surroundings,
            columns = map.width + 2 * margin,
            rows = map.height + 2 * margin;
        var cells = new GroundKind[columns * rows];
        for (int i = 0; i < cells.Length; i++)
        {
            int x = i % columns,
                y = i / columns;
            int inside = math.min(math.min(x, columns - 1 - x), math.min(y, rows - 1 - y));
            cells[i] = IsBare(x, y, inside) ? GroundKind.Sand : map[x - margin, y - margin];
        }
        return cells;
    }

    // The outermost cells are repeated endlessly, so rocks thin out before them.
    static bool IsBare(int x, int y, int inside) => inside < 2 || inside < 5 && Noise.Hash(x, y) > inside * 0.2f;

    // One axis after the other: 8 samples for a texel in place of 16.
    void Blur(GroundKind[] cells, GroundKind kind, byte[] result, int2 first, int2 end)
    {
        // Most maps lack some kinds.
        if (!cells.Contains(kind))
        {
            Array.Clear(result);
            return;
        }
        int columns = width / texelsPerCell,
            rows = height / texelsPerCell;
        var across = new float[width * rows];
        for (int y = math.max(0, first.y / texelsPerCell - 2); y < math.min(rows, end.y / texelsPerCell + 3); y++)
        {
            for (int x = first.x; x < end.x; x++)
            {
                var weights = Weights(x, out int cell);
                for (int k = 0; k < 4; k++)
                    if (cells[y * columns + math.clamp(cell + k, 0, columns - 1)] == kind)
                        across[y * width + x] += weights[k];
            }
        }
        for (int y = first.y; y < end.y; y++)
        {
            var weights = Weights(y, out int cell);
            ReadOnlySpan<float> a = Row(cell),
                b = Row(cell + 1),
                c = Row(cell + 2),
                d = Row(cell + 3);
            var texels = result.AsSpan(y * width, width);
            for (int x = first.x; x < end.x; x++)
                texels[x] = (byte)(255f * (weights[0] * a[x] + weights[1] * b[x] + weights[2] * c[x] + weights[3] * d[x]) + 0.5f);
        }

        ReadOnlySpan<float> Row(int cell) => across.AsSpan(math.clamp(cell, 0, rows - 1) * width, width);
    }

    /// <summary>How much the four cells around a texel count, and which is the first of them.</summary>
    ReadOnlySpan<float> Weights(int texel, out int firstCell)
    {
        firstCell = (int)MathF.Floor((texel + 0.5f) / texelsPerCell - 0.5f) - 1;
        return spline.AsSpan(texel % texelsPerCell * 4, 4);
    }

    // Cubic B-spline.
    static float[] SplineWeights(int texelsPerCell)
    {
        var weights = new float[texelsPerCell * 4];
        for (int i = 0; i < weights.Length; i++)
        {
            float at = (i / 4 + 0.5f) / texelsPerCell - 0.5f;
            float t = MathF.Abs(at - (MathF.Floor(at) - 1f + i % 4));
            weights[i] = t < 1f ? 2f / 3f - t * t + t * t * t / 2f : (2f - t) * (2f - t) * (2f - t) / 6f;
        }
        return weights;
    }
}
