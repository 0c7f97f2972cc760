namespace Orrery.Gameplay;

/// <summary>
/// A grid of points on the ground, for finding neighbours quickly. It is filled once per tick. After that, any number of threads can search it. Points in
/// a cell keep the order in which they were added.
/// </summary>
public sealed class NeighbourGrid
{
    public readonly record struct Point(float2 position, int number);

    // In world units. Larger than the search distance of a unit, so that it checks at most four cells.
    const float cellSize = 4f;

    // Points farther outside share the outermost cells. This costs time but doesn't change the result.
    const int maxCells = 128;

    Point[] added = new Point[128],
        sorted = new Point[128];
    int[] starts = [];
    int count,
        width,
        height;
    float2 corner;

    public void Clear() => count = 0;

    public void Add(float2 position, int number)
    {
        if (count == added.Length)
        {
            Array.Resize(ref added, count * 2);
            sorted = new Point[count * 2];
        }
        added[count++] = new Point(position, number);
    }

    /// <summary>Must be called after the last point was added and before the first search.</summary>
    public void Sort()
    {
        float2 min = new(float.MaxValue),
            max = new(float.MinValue);
        foreach (ref readonly var point in added.AsSpan(0, count))
        {
            min = new float2(math.min(min.x, point.position.x), math.min(min.y, point.position.y));
            max = new float2(math.max(max.x, point.position.x), math.max(max.y, point.position.y));
        }
        corner = min;
        (width, height) = (CellsOf(max.x - min.x), CellsOf(max.y - min.y));
        if (starts.Length <= width * height)
            starts = new int[width * height + 1];
        Array.Clear(starts);
        for (int i = 0; i < count; i++)
            starts[CellOf(added[i].position)]++;
        for (int i = 1; i < starts.Length; i++)
            starts[i] += starts[i - 1];
        // Each start is at the end of its cell now. Filling the cells backwards moves it to the beginning.
        for (int i = count - 1; i >= 0; i--)
            sorted[--starts[CellOf(added[i].position)]] = added[i];
    }

    /// <summary>Returns all points in the cells that overlap a square around the position. Some of them are farther away than the distance.</summary>
    public Rows Near(float2 position, float distance) => new(this, position, distance);

    static int CellsOf(float length) => length > 0f ? (int)math.min(length / cellSize + 1f, maxCells) : 1;

    int CellOf(float2 position) => Along(position.y - corner.y, height) * width + Along(position.x - corner.x, width);

    // Clamped before the cast, which is undefined for values outside the range of an integer.
    static int Along(float fromCorner, int cells) => fromCorner > 0f ? (int)math.min(fromCorner / cellSize, cells - 1) : 0;

    /// <summary>Cells in the same row are contiguous in memory, so each row is returned as one span.</summary>
    public ref struct Rows
    {
        readonly NeighbourGrid grid;
        readonly int left,
            right,
            last;
        int row;

        internal Rows(NeighbourGrid grid, float2 position, float distance)
        {
            this.grid = grid;
            left = Along(position.x - distance - grid.corner.x, grid.width);
            right = Along(position.x + distance - grid.corner.x, grid.width);
            row = Along(position.y - distance - grid.corner.y, grid.height) - 1;
            last = Along(position.y + distance - grid.corner.y, grid.height);
        }

        public readonly ReadOnlySpan<Point> Current
        {
            get
            {
                int from = grid.starts[row * grid.width + left];
                return grid.sorted.AsSpan(from, grid.starts[row * grid.width + right + 1] - from);
            }
        }

        public readonly Rows GetEnumerator() => this;

        public bool MoveNext() => ++row <= last;
    }
}
