namespace Hollin.Look;

/// <summary>Density of fighters on the map, reported in each frame. Effects are weaker where it is high.</summary>
public sealed class Crowd
{
    // The cells are so wide that ten fighters hardly count as a crowd, however close together they stand.
    const float cellSize = 16f;
    const int cells = 28;

    // Nearby fighters at which the density is 0 and 1.
    const float emptyCount = 3f,
        fullCount = 7f;

    readonly float[] sums = new float[cells * cells];
    bool isEmpty = true;

    public void Clear()
    {
        if (!isEmpty)
            Array.Clear(sums);
        isEmpty = true;
    }

    public void Add(float3 position)
    {
        isEmpty = false;
        var near = new Nearest(position);
        for (int i = 0; i < Nearest.count; i++)
            sums[near.IndexOf(i)] += near.ShareOf(i);
    }

    /// <summary>From 0 for a few fighters to 1 in a large fight.</summary>
    public float At(float3 position)
    {
        if (isEmpty)
            return 0f;
        var near = new Nearest(position);
        float count = 0f;
        for (int i = 0; i < Nearest.count; i++)
            count += sums[near.IndexOf(i)] * near.ShareOf(i);
        return math.saturate(math.unlerp(emptyCount, fullCount, count));
    }

    /// <summary>The nine cells around a place and their weights, so that the density changes smoothly as fighters move.</summary>
    readonly struct Nearest
    {
        public const int count = 9;

        readonly int first;
        readonly float x,
            z;

        public Nearest(float3 position)
        {
            float column = math.clamp(position.x / cellSize + cells / 2f, 1f, cells - 1.01f),
                row = math.clamp(position.z / cellSize + cells / 2f, 1f, cells - 1.01f);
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
