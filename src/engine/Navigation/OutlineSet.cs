namespace Hollin.Navigation;

/// <summary>A source seen from above: a convex outline, counter-clockwise with x to the right and z up.</summary>
struct Outline
{
    public int first,
        count;
    public int minX,
        minZ,
        maxX,
        maxZ;

    /// <summary>The range of heights that the source occupies.</summary>
    public float bottom,
        top;

    /// <summary>Height of the ground: height + slopeX * x + slopeZ * z.</summary>
    public double height,
        slopeX,
        slopeZ;
    public int area;
    public bool isObstacle;

    /// <summary>Changes the area of existing ground, but not its height.</summary>
    public bool paints;

    /// <summary>Changes the area of existing ground, but is never ground itself.</summary>
    public bool paintsOnly;

    /// <summary>Two hashes of all other values. Equal sums of them mean equal sets of outlines.</summary>
    public ulong hash,
        hash2;
}

/// <summary>The outlines of all sources of a mesh, with their points in one list.</summary>
sealed class OutlineSet
{
    const double MaxSlopeTangent = 1.0;

    public Outline[] items = new Outline[64];
    public int count;
    public int2[] points = new int2[256];
    int pointCount;

    // Corners of the source before they are rounded.
    readonly double[] xs = new double[64],
        zs = new double[64];
    readonly int2[] hull = new int2[64];
    int corners;

    /// <summary>Removes the outlines from index <paramref name="from"/> on.</summary>
    public void Truncate(int from)
    {
        count = from;
        pointCount = from == 0 ? 0 : items[from - 1].first + items[from - 1].count;
    }

    public void Add(in NavMeshSource source, in NavMeshSettings settings)
    {
        if (source.shape is NavMeshShape.Mesh or NavMeshShape.Terrain)
            AddTriangles(source, settings);
        else if (source.shape is NavMeshShape.Sphere or NavMeshShape.Capsule)
            AddRound(source, settings);
        else
            AddBox(source, settings);
    }

    void AddBox(in NavMeshSource source, in NavMeshSettings settings)
    {
        var half = source.size * 0.5f;
        float3 x = source.transform.TransformVector(new float3(half.x, 0, 0));
        float3 y = source.transform.TransformVector(new float3(0, half.y, 0));
        float3 z = source.transform.TransformVector(new float3(0, 0, half.z));
        var center = source.transform.translation;
        float reach = math.abs(x.y) + math.abs(y.y) + math.abs(z.y);

        corners = 0;
        // An upright box has four corners; a tilted one needs the hull of all eight.
        if (IsUpright(y))
            AddFourCorners(center, x, z);
        else if (IsUpright(z))
            AddFourCorners(center, x, y);
        else if (IsUpright(x))
            AddFourCorners(center, y, z);
        else
        {
            AddFourCorners(center + x, y, z);
            AddFourCorners(center - x, y, z);
        }
        var outline = new Outline
        {
            area = source.area & 31,
            isObstacle = source.area == NavMeshSource.NotWalkable,
            bottom = center.y - reach,
            top = center.y + reach,
            height = center.y + reach,
            // A flat box is a floor. One with a height only sets the area of the ground below it.
            paints = reach > 0f || source.shape == NavMeshShape.ModifierBox,
            paintsOnly = source.shape == NavMeshShape.ModifierBox,
        };
        Finish(ref outline, settings.radius);
    }

    static bool IsUpright(float3 axis) => math.abs(axis.x) + math.abs(axis.z) <= 1e-4f * math.abs(axis.y) || axis == float3.zero;

    void AddFourCorners(float3 center, float3 u, float3 v)
    {
        AddCorner(center - u - v);
        AddCorner(center + u - v);
        AddCorner(center + u + v);
        AddCorner(center - u + v);
    }

    void AddCorner(float3 p)
    {
        xs[corners] = (double)p.x * Grid.Scale;
        zs[corners++] = (double)p.z * Grid.Scale;
    }

    void AddRound(in NavMeshSource source, in NavMeshSettings settings)
    {
        float3 x = source.transform.TransformVector(new float3(source.size.x * 0.5f, 0, 0));
        float3 y = source.transform.TransformVector(new float3(0, source.size.y * 0.5f, 0));
        float3 z = source.transform.TransformVector(new float3(0, 0, source.size.z * 0.5f));
        float radius = math.max(x.length, z.length);
        var center = source.transform.translation;
        // An octagon around the circle: its corners are at radius and radius * tan(22.5 degrees).
        float near = radius * 0.41421357f;
        corners = 0;
        AddFourCorners(center, new float3(radius, 0, 0), new float3(0, 0, near));
        AddFourCorners(center, new float3(near, 0, 0), new float3(0, 0, radius));
        var outline = new Outline
        {
            area = source.area & 31,
            isObstacle = source.area == NavMeshSource.NotWalkable,
            bottom = center.y - y.length,
            top = center.y + y.length,
            height = center.y + y.length,
            paints = true,
        };
        Finish(ref outline, settings.radius);
    }

    void AddTriangles(in NavMeshSource source, in NavMeshSettings settings)
    {
        if (source.geometry is not { } geometry)
            return;
        for (int i = 0; i + 2 < geometry.indices.Length; i += 3)
        {
            var a = source.transform.TransformPoint(geometry.vertices[geometry.indices[i]]);
            var b = source.transform.TransformPoint(geometry.vertices[geometry.indices[i + 1]]);
            var c = source.transform.TransformPoint(geometry.vertices[geometry.indices[i + 2]]);
            AddTriangle(a, b, c, source.area, settings);
        }
    }

    void AddTriangle(float3 a, float3 b, float3 c, int area, in NavMeshSettings settings)
    {
        double ux = b.x - (double)a.x,
            uy = b.y - (double)a.y,
            uz = b.z - (double)a.z;
        double vx = c.x - (double)a.x,
            vy = c.y - (double)a.y,
            vz = c.z - (double)a.z;
        double nx = uy * vz - uz * vy,
            ny = uz * vx - ux * vz,
            nz = ux * vy - uy * vx;
        bool isSteep = Math.Sqrt(nx * nx + nz * nz) > MaxSlopeTangent * Math.Abs(ny);
        var outline = new Outline
        {
            area = area & 31,
            isObstacle = area == NavMeshSource.NotWalkable || isSteep,
            bottom = math.min(a.y, math.min(b.y, c.y)),
            top = math.max(a.y, math.max(b.y, c.y)),
        };
        if (isSteep && outline.top - outline.bottom <= math.max(settings.climb, settings.voxelSize))
            return;
        if (!isSteep)
        {
            outline.slopeX = -nx / ny / Grid.Scale;
            outline.slopeZ = -nz / ny / Grid.Scale;
            outline.height = a.y + (nx * a.x + nz * a.z) / ny;
        }
        corners = 0;
        AddCorner(a);
        AddCorner(b);
        AddCorner(c);
        Finish(ref outline, settings.radius);
    }

    void Finish(ref Outline outline, float radius)
    {
        for (int i = 0; i < corners; i++)
            if (!double.IsFinite(xs[i]) || !double.IsFinite(zs[i]))
                return;
        int n = MakeHull();
        if (outline.isObstacle && n >= 2 && radius > 0f)
            n = Widen(n, (double)radius * Grid.Scale);
        if (n < 3)
            return;
        Store(ref outline, n);
    }

    int MakeHull()
    {
        for (int i = 0; i < corners; i++)
            hull[i] = new int2(Grid.Snap(xs[i]), Grid.Snap(zs[i]));
        return HullOf(corners);
    }

    // Computes the convex hull by monotone chains, which also removes bends that were caused by rounding.
    int HullOf(int n)
    {
        Span<int2> sorted = stackalloc int2[n];
        for (int i = 0; i < n; i++)
        {
            int j = i;
            for (; j > 0 && (sorted[j - 1].x > hull[i].x || sorted[j - 1].x == hull[i].x && sorted[j - 1].y > hull[i].y); j--)
                sorted[j] = sorted[j - 1];
            sorted[j] = hull[i];
        }
        int k = 0;
        for (int i = 0; i < n; i++)
            k = Push(sorted[i], k, 0);
        int lower = k - 1;
        for (int i = n - 2; i >= 0; i--)
            k = Push(sorted[i], k, lower);
        return k > 1 ? k - 1 : k;
    }

    int Push(int2 p, int k, int floor)
    {
        while (k - floor >= 2 && Grid.Side(hull[k - 2], hull[k - 1], p.x, p.y) <= 0)
            k--;
        if (k > 0 && hull[k - 1] == p)
            return k;
        hull[k] = p;
        return k + 1;
    }

    // Moves every side outwards. Right angles keep their corner. Sharper ones are cut off, because their tip would be far away.
    int Widen(int n, double radius)
    {
        int made = 0;
        for (int i = 0; i < n; i++)
        {
            int2 before = hull[(i + n - 1) % n],
                at = hull[i],
                after = hull[(i + 1) % n];
            double inX = at.x - before.x,
                inZ = at.y - before.y,
                outX = after.x - at.x,
                outZ = after.y - at.y;
            double inLength = Math.Sqrt(inX * inX + inZ * inZ),
                outLength = Math.Sqrt(outX * outX + outZ * outZ);
            inX /= inLength;
            inZ /= inLength;
            outX /= outLength;
            outZ /= outLength;
            double cosine = inX * outX + inZ * outZ;
            if (cosine > -0.1)
            {
                double mitre = radius / (1 + cosine);
                xs[made] = at.x + mitre * (inZ + outZ);
                zs[made++] = at.y - mitre * (inX + outX);
                continue;
            }
            double halfCosine = Math.Sqrt(Math.Max(0, (1 + cosine) / 2));
            double along = radius * Math.Sqrt((1 - halfCosine) / (1 + halfCosine));
            xs[made] = at.x + radius * inZ + along * inX;
            zs[made++] = at.y - radius * inX + along * inZ;
            xs[made] = at.x + radius * outZ - along * outX;
            zs[made++] = at.y - radius * outX - along * outZ;
        }
        corners = made;
        return MakeHull();
    }

    void Store(ref Outline outline, int n)
    {
        if (pointCount + n > points.Length)
            Array.Resize(ref points, points.Length * 2);
        if (count == items.Length)
            Array.Resize(ref items, items.Length * 2);
        outline.first = pointCount;
        outline.count = n;
        outline.minX = outline.minZ = int.MaxValue;
        outline.maxX = outline.maxZ = int.MinValue;
        ulong hash = Mix((ulong)(outline.area | (outline.isObstacle ? 32 : 0) | (outline.paints ? 64 : 0) | (outline.paintsOnly ? 128 : 0)));
        for (int i = 0; i < n; i++)
        {
            var p = hull[i];
            points[pointCount++] = p;
            outline.minX = Math.Min(outline.minX, p.x);
            outline.minZ = Math.Min(outline.minZ, p.y);
            outline.maxX = Math.Max(outline.maxX, p.x);
            outline.maxZ = Math.Max(outline.maxZ, p.y);
            hash = Mix(hash ^ ((ulong)(uint)p.x << 32 | (uint)p.y));
        }
        if (!outline.isObstacle)
        {
            hash = Mix(hash ^ (ulong)BitConverter.DoubleToInt64Bits(outline.height));
            hash = Mix(hash ^ (ulong)BitConverter.DoubleToInt64Bits(outline.slopeX));
            hash = Mix(hash ^ (ulong)BitConverter.DoubleToInt64Bits(outline.slopeZ));
        }
        outline.hash = hash;
        outline.hash2 = Mix(hash ^ 0x9e3779b97f4a7c15);
        items[count++] = outline;
    }

    static ulong Mix(ulong v)
    {
        v += 0x9e3779b97f4a7c15;
        v = (v ^ v >> 30) * 0xbf58476d1ce4e5b9;
        v = (v ^ v >> 27) * 0x94d049bb133111eb;
        return v ^ v >> 31;
    }
}
