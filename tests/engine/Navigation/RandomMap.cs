namespace Hollin.Tests.Navigation;

/// <summary>A map full of boxes that is searched the slow way: cell by cell, and over all lines of sight.</summary>
sealed class RandomMap
{
    public const float Width = 60,
        Depth = 40,
        Radius = 0.5f;

    public readonly record struct Box(float x, float z, float width, float depth, float degrees)
    {
        // How far a point lies inside the box, along the axis where it is nearest to the outside; below 0 outside.
        public double Inside(double px, double pz, double widened)
        {
            double angle = degrees * Math.PI / 180,
                c = Math.Cos(angle),
                s = Math.Sin(angle),
                dx = px - x,
                dz = pz - z;
            return Math.Min(width / 2 + widened - Math.Abs(c * dx - s * dz), depth / 2 + widened - Math.Abs(s * dx + c * dz));
        }

        public (double x, double z)[] Corners(double widened)
        {
            double angle = degrees * Math.PI / 180,
                c = Math.Cos(angle),
                s = Math.Sin(angle);
            double w = width / 2 + widened,
                d = depth / 2 + widened;
            var (cx, cz) = (x, z);
            return [.. new[] { (-w, -d), (w, -d), (w, d), (-w, d) }.Select(p => (cx + c * p.Item1 + s * p.Item2, cz - s * p.Item1 + c * p.Item2))];
        }
    }

    public readonly List<Box> boxes = [];
    public readonly Random random;

    public RandomMap(int seed, int count, bool turned)
    {
        random = new Random(seed);
        for (int i = 0; i < count; i++)
            boxes.Add(NewBox(turned));
    }

    public Box NewBox(bool turned) =>
        new(Next(Width), Next(Depth), 0.5f + random.NextSingle() * 7, 0.5f + random.NextSingle() * 7, turned ? random.Next(360) : 0);

    public float Next(float size) => (random.NextSingle() - 0.5f) * size;

    public bool IsFree(double x, double z, double widened)
    {
        foreach (var box in boxes)
            if (box.Inside(x, z, widened) > 0)
                return false;
        return true;
    }

    /// <summary>Whether a flood fill over small cells connects two points.</summary>
    public bool IsConnected(float3 from, float3 to, double widened)
    {
        const double cell = 0.1;
        const int columns = (int)(Width / cell),
            rows = (int)(Depth / cell);
        var free = new bool[columns * rows];
        for (int i = 0; i < free.Length; i++)
            free[i] = IsFree((i % columns + 0.5) * cell - Width / 2, (i / columns + 0.5) * cell - Depth / 2, widened);
        int start = CellOf(from),
            end = CellOf(to);
        if (!free[start] || !free[end])
            return false;
        var open = new Stack<int>([start]);
        free[start] = false;
        while (open.TryPop(out int at))
        {
            if (at == end)
                return true;
            var (column, row) = (at % columns, at / columns);
            foreach (var (x, z) in new[] { (column - 1, row), (column + 1, row), (column, row - 1), (column, row + 1) })
                if (x >= 0 && z >= 0 && x < columns && z < rows && free[z * columns + x])
                {
                    free[z * columns + x] = false;
                    open.Push(z * columns + x);
                }
        }
        return false;

        int CellOf(float3 p) =>
            Math.Clamp((int)((p.z + Depth / 2) / cell), 0, rows - 1) * columns + Math.Clamp((int)((p.x + Width / 2) / cell), 0, columns - 1);
    }

    /// <summary>The shortest way over all corners that see each other; infinite when there is none.</summary>
    public double ShortestLength(float3 from, float3 to, double widened)
    {
        List<(double x, double z)> points = [(from.x, from.z), (to.x, to.z)];
        foreach (var box in boxes)
            points.AddRange(box.Corners(widened + 0.001).Where(p => Math.Abs(p.x) <= Width / 2 && Math.Abs(p.z) <= Depth / 2 && IsFree(p.x, p.z, widened)));
        var length = Enumerable.Repeat(double.PositiveInfinity, points.Count).ToArray();
        var done = new bool[points.Count];
        length[0] = 0;
        while (true)
        {
            int at = -1;
            for (int i = 0; i < points.Count; i++)
                if (!done[i] && !double.IsInfinity(length[i]) && (at < 0 || length[i] < length[at]))
                    at = i;
            if (at < 0 || at == 1)
                return length[1];
            done[at] = true;
            for (int i = 0; i < points.Count; i++)
            {
                double x = points[i].x - points[at].x,
                    z = points[i].z - points[at].z,
                    reached = length[at] + Math.Sqrt(x * x + z * z);
                if (!done[i] && reached < length[i] && IsClear(points[at], points[i], widened))
                    length[i] = reached;
            }
        }
    }

    /// <summary>Whether the line passes no widened box. Clips the line to each box; grazing is allowed.</summary>
    public bool IsClear((double x, double z) a, (double x, double z) b, double widened)
    {
        foreach (var box in boxes)
        {
            double angle = box.degrees * Math.PI / 180,
                c = Math.Cos(angle),
                s = Math.Sin(angle);
            double ax = a.x - box.x,
                az = a.z - box.z,
                dx = b.x - a.x,
                dz = b.z - a.z,
                enter = 0,
                leave = 1;
            Clip(c * ax - s * az, c * dx - s * dz, box.width / 2 + widened, ref enter, ref leave);
            Clip(s * ax + c * az, s * dx + c * dz, box.depth / 2 + widened, ref enter, ref leave);
            if (leave - enter > 1e-9)
                return false;
        }
        return true;
    }

    static void Clip(double at, double step, double half, ref double enter, ref double leave)
    {
        if (Math.Abs(step) < 1e-12)
        {
            if (Math.Abs(at) >= half)
                leave = -1;
            return;
        }
        double first = (-half - at) / step,
            second = (half - at) / step;
        enter = Math.Max(enter, Math.Min(first, second));
        leave = Math.Min(leave, Math.Max(first, second));
    }
}
