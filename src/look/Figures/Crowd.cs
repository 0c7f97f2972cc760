namespace Hollin.Look;

/// <summary>
/// Where many fight, and how far the picture has moved them apart there. Whoever moves them tells it, in each frame; what flies,
/// burns and bursts among them follows, and gives way to them.
/// </summary>
public sealed class Crowd
{
    struct Cell
    {
        public float count;
        public float2 place,
            aside;

        public static Cell operator +(Cell a, Cell b) =>
            new()
            {
                count = a.count + b.count,
                place = a.place + b.place,
                aside = a.aside + b.aside,
            };

        public static Cell operator *(Cell a, float share) =>
            new()
            {
                count = a.count * share,
                place = a.place * share,
                aside = a.aside * share,
            };
    }

    // So wide that ten who fight are no crowd, however close they stand.
    const float cellSize = 16f;
    const int cells = 28;

    // Fighters in reach: fewer are no crowd, more are as thick as can be.
    const float few = 3f,
        many = 7f;

    readonly Cell[] sums = new Cell[cells * cells];
    bool isEmpty = true;

    public void Clear()
    {
        if (!isEmpty)
            Array.Clear(sums);
        isEmpty = true;
    }

    /// <param name="place">Where he truly is.</param>
    /// <param name="aside">How far from there he is drawn.</param>
    public void Add(float3 place, float3 aside)
    {
        isEmpty = false;
        var near = new Nearest(place);
        var one = new Cell
        {
            count = 1f,
            place = new float2(place.x, place.z),
            aside = new float2(aside.x, aside.z),
        };
        for (int i = 0; i < Nearest.count; i++)
            sums[near.IndexOf(i)] += one * near.ShareOf(i);
    }

    /// <summary>0 where a few stand, 1 in the thick of a great fight.</summary>
    public float At(float3 place) => isEmpty ? 0f : Thickness(Read(place));

    /// <summary>How far those around a place have been moved, on the whole. It fades towards the crowd's edge.</summary>
    public float3 AsideAt(float3 place)
    {
        if (isEmpty)
            return float3.zero;
        var sum = Read(place);
        return new float3(sum.aside.x, 0f, sum.aside.y) / math.max(sum.count, few);
    }

    /// <summary>Moves points of the ground like those who stand there: ways and marks between them.</summary>
    public void Widen(Span<float3> points)
    {
        foreach (ref var point in points)
            point += AsideAt(point);
    }

    /// <summary>From the middle of those around a place to the place, the longer the thicker they stand.</summary>
    public float3 OutwardAt(float3 place)
    {
        if (isEmpty)
            return float3.zero;
        var sum = Read(place);
        var way = (new float2(place.x, place.z) - sum.place / math.max(sum.count, 0.01f)) * Thickness(sum);
        return new float3(way.x, 0f, way.y);
    }

    static float Thickness(in Cell sum) => math.saturate(math.unlerp(few, many, sum.count));

    Cell Read(float3 place)
    {
        var near = new Nearest(place);
        var sum = default(Cell);
        for (int i = 0; i < Nearest.count; i++)
            sum += sums[near.IndexOf(i)] * near.ShareOf(i);
        return sum;
    }

    /// <summary>The nine cells around a place, and how much each has to say there: nothing jumps when somebody takes a step.</summary>
    readonly struct Nearest
    {
        public const int count = 9;

        readonly int first;
        readonly float x,
            z;

        public Nearest(float3 place)
        {
            float column = math.clamp(place.x / cellSize + cells / 2f, 1f, cells - 1.01f),
                row = math.clamp(place.z / cellSize + cells / 2f, 1f, cells - 1.01f);
            (x, z) = (column - (int)column - 0.5f, row - (int)row - 0.5f);
            first = ((int)row - 1) * cells + (int)column - 1;
        }

        public int IndexOf(int cell) => first + cell / 3 * cells + cell % 3;

        public float ShareOf(int cell) => Share(cell % 3, x) * Share(cell / 3, z);

        static float Share(int side, float fraction) =>
            side switch
            {
                0 => 0.5f * (0.5f - fraction) * (0.5f - fraction),
                1 => 0.75f - fraction * fraction,
                _ => 0.5f * (0.5f + fraction) * (0.5f + fraction),
            };
    }
}
