namespace Hollin.Modelling;

/// <summary>How much of the sky each corner of a model sees past the model itself, from 0 to 1.</summary>
struct OcclusionBake : IWeftJob
{
    const int rays = 40;

    // Light that the ground throws back up.
    const float groundOpenness = 0.45f;

    static readonly float3[] directions = Directions();

    MeshBuilder.Triangle[] triangles;
    Cluster[] clusters;
    CornerTable corners;
    float[] openness;
    bool standsOnGround;
    float reach;

    /// <summary>The triangles of one shape, so that a ray can miss them all at once.</summary>
    readonly record struct Cluster(int start, int end, float3 min, float3 max);

    public static float[] Run(MeshBuilder.Triangle[] triangles, CornerTable corners, bool standsOnGround, float reach)
    {
        var job = new OcclusionBake
        {
            triangles = triangles,
            clusters = Clusters(triangles),
            corners = corners,
            openness = new float[triangles.Length * 3],
            standsOnGround = standsOnGround,
            reach = reach,
        };
        Weft.For(triangles.Length, 8, ref job);
        return job.Average();
    }

    public readonly void Execute(int index)
    {
        ref readonly var triangle = ref triangles[index];
        var face = math.normalize(triangle.normal);
        var centre = (triangle.a + triangle.b + triangle.c) / 3f;
        for (int k = 0; k < 3; k++)
        {
            var normal = math.normalize(face + corners.normals[corners.index[index * 3 + k]]);
            var from = math.lerp(triangle[k], centre, 0.12f) + face * 0.03f;
            openness[index * 3 + k] = Openness(from, normal, index);
        }
    }

    readonly float Openness(float3 from, float3 normal, int self)
    {
        var x = math.normalize(math.cross(normal, math.abs(normal.y) < 0.9f ? float3.up : float3.right));
        var y = math.cross(x, normal);
        float open = 0f;
        foreach (var d in directions)
        {
            var ray = x * d.x + normal * d.y + y * d.z;
            if (standsOnGround && ray.y < 0f && -from.y / ray.y < reach)
                open += groundOpenness;
            else if (!IsBlocked(from, ray, self))
                open += 1f;
        }
        return open / rays;
    }

    readonly bool IsBlocked(float3 from, float3 ray, int self)
    {
        var inverse = float3.one / ray;
        foreach (var cluster in clusters)
        {
            if (!MeetsBox(from, inverse, cluster))
                continue;
            for (int i = cluster.start; i < cluster.end; i++)
                if (i != self && Meets(from, ray, triangles[i]))
                    return true;
        }
        return false;
    }

    readonly bool MeetsBox(float3 from, float3 inverse, in Cluster box)
    {
        var a = (box.min - from) * inverse;
        var b = (box.max - from) * inverse;
        var near = math.min(a, b);
        var far = math.max(a, b);
        float enter = MathF.Max(MathF.Max(near.x, near.y), near.z);
        float leave = MathF.Min(MathF.Min(far.x, far.y), far.z);
        return leave >= 0f && enter <= leave && enter < reach;
    }

    readonly bool Meets(float3 from, float3 ray, in MeshBuilder.Triangle triangle)
    {
        var ab = triangle.b - triangle.a;
        var ac = triangle.c - triangle.a;
        var p = math.cross(ray, ac);
        float determinant = math.dot(ab, p);
        if (math.abs(determinant) < 1e-8f)
            return false;
        var s = from - triangle.a;
        float u = math.dot(s, p) / determinant;
        if (u is < 0f or > 1f)
            return false;
        var q = math.cross(s, ab);
        float v = math.dot(ray, q) / determinant;
        if (v < 0f || u + v > 1f)
            return false;
        float distance = math.dot(ac, q) / determinant;
        return distance > 1e-3f && distance < reach;
    }

    // Corners that share a place share their light, so that the mesh can be indexed.
    readonly float[] Average()
    {
        var sums = new float[corners.normals.Length];
        var counts = new int[corners.normals.Length];
        for (int i = 0; i < openness.Length; i++)
        {
            sums[corners.index[i]] += openness[i];
            counts[corners.index[i]]++;
        }
        for (int i = 0; i < sums.Length; i++)
            sums[i] /= counts[i];
        return sums;
    }

    static Cluster[] Clusters(MeshBuilder.Triangle[] triangles)
    {
        var clusters = new List<Cluster>();
        for (int start = 0, end; start < triangles.Length; start = end)
        {
            float3 min = triangles[start].a, max = min;
            for (end = start; end < triangles.Length && triangles[end].shape == triangles[start].shape; end++)
            {
                for (int k = 0; k < 3; k++)
                    (min, max) = (math.min(min, triangles[end][k]), math.max(max, triangles[end][k]));
            }
            clusters.Add(new Cluster(start, end, min - new float3(1e-4f), max + new float3(1e-4f)));
        }
        return [.. clusters];
    }

    // Evenly over the half sphere around +y, denser where light counts more.
    static float3[] Directions()
    {
        const float goldenAngle = 2.399963f;
        var all = new float3[rays];
        for (int i = 0; i < rays; i++)
        {
            float share = (i + 0.5f) / rays, r = MathF.Sqrt(share), angle = i * goldenAngle;
            all[i] = new float3(r * math.cos(angle), MathF.Sqrt(1f - share), r * math.sin(angle));
        }
        return all;
    }
}
