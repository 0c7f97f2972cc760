using Hollin.Modelling;

namespace Hollin.Look;

public enum GroundKind : byte
{
    Sand,

    /// <summary>Old paths of broken shell slabs.</summary>
    Paving,

    /// <summary>A lawn of kelp.</summary>
    Kelp,

    /// <summary>Water that stayed behind.</summary>
    Pool,

    /// <summary>Cliffs of basalt columns; nobody walks there.</summary>
    Basalt,

    /// <summary>Thickets of coral.</summary>
    Coral,
}

/// <summary>
/// What the ground of a battle is made of: a grid of kinds around the world's middle. Row 0 lies at the lowest z.
/// After a change call <see cref="BattlePicture.RepaintGround"/>.
/// </summary>
public sealed class GroundMap(int width, int height, float cellSize)
{
    public readonly record struct Clearing(float2 centre, float radius);

    /// <param name="yaw">Radians, as a figure's.</param>
    public readonly record struct Landmark(ModelAsset model, float2 centre, float yaw, float scale);

    // How far cliffs at the map's edge can continue outside.
    const int maxCliffCells = 7;

    readonly GroundKind[] kinds = new GroundKind[width * height];
    readonly Dictionary<(int x, int y), GroundKind> around = [];

    public int width { get; } = width;
    public int height { get; } = height;

    /// <summary>Units from one cell to the next.</summary>
    public float cellSize { get; } = cellSize;

    /// <summary>x, and z as y.</summary>
    public Rect area => new(-width * cellSize / 2f, -height * cellSize / 2f, width * cellSize, height * cellSize);

    /// <summary>How many cells around the map are painted too: as many as the workshop's camera sees of them.</summary>
    public int surroundings => math.max(14, width * 35 / 100);

    /// <summary>The colours of this map's ground. Null uses those of the look.</summary>
    public GroundPalette? paints { get; set; }

    /// <summary>Places where nothing grows or lies: under buildings, where they will stand, and where fighters come out.</summary>
    public List<Clearing> clearings { get; } = [];

    /// <summary>Wrecks and bones; they are painted into the ground.</summary>
    public List<Landmark> landmarks { get; } = [];

    /// <summary>
    /// Cells outside of the map can be set too. Where none is set, there is sand with scattered rocks, and the cliffs at the map's edge thin out.
    /// </summary>
    public GroundKind this[int x, int y]
    {
        get =>
            Contains(x, y) ? kinds[y * width + x]
            : around.TryGetValue((x, y), out var kind) ? kind
            : GetKindOutside(x, y);
        set
        {
            if (Contains(x, y))
                kinds[y * width + x] = value;
            else
                around[(x, y)] = value;
        }
    }

    /// <summary>Makes all of it sand, without landmarks.</summary>
    public void Clear()
    {
        Array.Clear(kinds);
        around.Clear();
        landmarks.Clear();
    }

    public GroundMap Clone()
    {
        var copy = new GroundMap(width, height, cellSize) { paints = paints };
        kinds.CopyTo(copy.kinds, 0);
        foreach (var (at, kind) in around)
            copy.around.Add(at, kind);
        copy.clearings.AddRange(clearings);
        copy.landmarks.AddRange(landmarks);
        return copy;
    }

    /// <summary>Where it differs from an earlier state of the same map (x, and z as y).</summary>
    internal List<Rect> DifferencesTo(GroundMap before)
    {
        // Areas that are closer are painted together.
        const float gap = 10f;
        var areas = new List<Rect>();
        for (int i = 0; i < kinds.Length; i++)
            if (kinds[i] != before.kinds[i])
                Add(AreaOf(i % width, i / width));
        foreach (var (x, y) in around.Except(before.around).Concat(before.around.Except(around)).Select(static cell => cell.Key))
            Add(AreaOf(x, y));
        foreach (var mark in landmarks.Except(before.landmarks).Concat(before.landmarks.Except(landmarks)))
            Add(AreaOf(mark.centre, mark.model.radius * mark.scale));
        foreach (var clearing in clearings.Except(before.clearings).Concat(before.clearings.Except(clearings)))
            Add(AreaOf(clearing.centre, clearing.radius));
        return areas;

        void Add(Rect area)
        {
            int neighbour = areas.FindIndex(area.Inflate(gap).Overlaps);
            if (neighbour < 0)
                areas.Add(area);
            else
                areas[neighbour] = areas[neighbour].Union(area);
        }
    }

    // Things keep a distance of up to one unit.
    static Rect AreaOf(float2 centre, float radius) => new Rect(centre.x, centre.y, 0f, 0f).Inflate(radius + 1f);

    /// <summary>Everything that depends on the kind of this cell.</summary>
    Rect AreaOf(int x, int y)
    {
        // Kinds blend into each other, and cliffs at the map's edge continue outside.
        bool isEdge = x == 0 || y == 0 || x == width - 1 || y == height - 1;
        float reach = KindMaps.blendingCells + (isEdge ? maxCliffCells : 0);
        return new Rect(area.x + x * cellSize, area.y + y * cellSize, cellSize, cellSize).Inflate(reach * cellSize);
    }

    public bool IsClear(float2 at, float margin)
    {
        foreach (var c in clearings)
            if ((at - c.centre).lengthSquared < (c.radius + margin) * (c.radius + margin))
                return true;
        foreach (var l in landmarks)
            if ((at - l.centre).lengthSquared < (l.model.radius * l.scale + margin) * (l.model.radius * l.scale + margin))
                return true;
        return false;
    }

    bool Contains(int x, int y) => x >= 0 && y >= 0 && x < width && y < height;

    GroundKind GetKindOutside(int x, int y)
    {
        int edgeX = math.clamp(x, 0, width - 1),
            edgeY = math.clamp(y, 0, height - 1);
        int away = math.max(Math.Abs(x - edgeX), Math.Abs(y - edgeY));
        bool isCliff = kinds[edgeY * width + edgeX] == GroundKind.Basalt && Noise.Smooth(x * 0.6f, y * 0.6f) > 0.1f + 0.12f * away;
        return isCliff || Noise.Hash(x * 7 + 3, y * 13 + 1) > 0.72f ? GroundKind.Basalt : GroundKind.Sand;
    }
}
