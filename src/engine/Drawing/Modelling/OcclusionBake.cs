using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Security.Cryptography;

namespace Hollin.Modelling;

/// <summary>Computes how much of the sky is visible from each corner of a model, from 0 to 255.</summary>
// PERF: Vector3 instead of float3, and compiled with full optimization at once: 0.3 s instead of 1.5 for all models. The simulation doesn't use the result.
struct OcclusionBake : IWeftJob
{
    const int rays = 40;

    // Light that is reflected by the ground.
    const float groundLight = 0.45f;

    static readonly Vector3[] directions = Directions();

    Face[] faces;
    Cluster[] clusters;
    CornerTable corners;
    float[] ambient;
    bool standsOnGround;
    float reach;

    readonly record struct Face(Vector3 a, Vector3 ab, Vector3 ac)
    {
        public Vector3 this[int corner] =>
            corner switch
            {
                0 => a,
                1 => a + ab,
                _ => a + ac,
            };
    }

    /// <summary>The triangles of one shape, so that a ray can skip all of them at once.</summary>
    readonly record struct Cluster(int start, int end, Vector3 min, Vector3 max);

    public static byte[] Run(MeshBuilder.Triangle[] triangles, CornerTable corners, bool standsOnGround, float reach)
    {
        var faces = Array.ConvertAll(triangles, static t => new Face(Simd(t.a), Simd(t.b - t.a), Simd(t.c - t.a)));
        var job = new OcclusionBake
        {
            faces = faces,
            clusters = Clusters(triangles, faces),
            corners = corners,
            ambient = new float[triangles.Length * 3],
            standsOnGround = standsOnGround,
            reach = reach,
        };
        ulong key = job.Fingerprint();
        if (ResultCache.Find(key, corners.normals.Length) is { } known)
            return known;
        Weft.For(triangles.Length, 8, ref job);
        var found = job.Average();
        ResultCache.Add(key, found);
        return found;
    }

    // Hash of everything that the result depends on. Change the first number together with the algorithm.
    readonly ulong Fingerprint()
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        hash.AppendData(MemoryMarshal.AsBytes<float>([1f, rays, groundLight, standsOnGround ? 1f : 0f, reach]));
        hash.AppendData(MemoryMarshal.AsBytes(faces.AsSpan()));
        hash.AppendData(MemoryMarshal.AsBytes(clusters.AsSpan()));
        return MemoryMarshal.Read<ulong>(hash.GetHashAndReset());
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public readonly void Execute(int index)
    {
        var face = faces[index];
        var normal = Vector3.Normalize(Vector3.Cross(face.ab, face.ac));
        var centre = face.a + (face.ab + face.ac) / 3f;
        Span<int> near = stackalloc int[clusters.Length];
        for (int k = 0; k < 3; k++)
        {
            var smooth = Vector3.Normalize(normal + Simd(corners.normals[corners.index[index * 3 + k]]));
            var from = Vector3.Lerp(face[k], centre, 0.12f) + normal * 0.03f;
            ambient[index * 3 + k] = ComputeAmbient(from, smooth, index, near[..FindNear(from, smooth, near)]);
        }
    }

    /// <summary>Finds the clusters that rise above the horizon of a corner.</summary>
    readonly int FindNear(Vector3 from, Vector3 normal, Span<int> near)
    {
        int count = 0;
        for (int i = 0; i < clusters.Length; i++)
        {
            var (min, max) = (clusters[i].min - from, clusters[i].max - from);
            var highest = Vector3.Max(min * normal, max * normal);
            bool isInReach = Vector3.Max(Vector3.Max(min, -max), Vector3.Zero).LengthSquared() < reach * reach;
            if (isInReach && highest.X + highest.Y + highest.Z > 0f)
                near[count++] = i;
        }
        return count;
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    readonly float ComputeAmbient(Vector3 from, Vector3 normal, int self, ReadOnlySpan<int> near)
    {
        var x = Vector3.Normalize(Vector3.Cross(normal, MathF.Abs(normal.Y) < 0.9f ? Vector3.UnitY : Vector3.UnitX));
        var y = Vector3.Cross(x, normal);
        float open = 0f;
        foreach (var d in directions)
        {
            var ray = x * d.X + normal * d.Y + y * d.Z;
            if (standsOnGround && ray.Y < 0f && -from.Y / ray.Y < reach)
                open += groundLight;
            else if (!IsBlocked(from, ray, self, near))
                open += 1f;
        }
        return open / rays;
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    readonly bool IsBlocked(Vector3 from, Vector3 ray, int self, ReadOnlySpan<int> near)
    {
        var inverse = Vector3.One / ray;
        foreach (int index in near)
        {
            ref readonly var cluster = ref clusters[index];
            if (!MeetsBox(from, inverse, cluster))
                continue;
            for (int i = cluster.start; i < cluster.end; i++)
                if (i != self && Meets(from, ray, faces[i]))
                    return true;
        }
        return false;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    readonly bool MeetsBox(Vector3 from, Vector3 inverse, in Cluster box)
    {
        var a = (box.min - from) * inverse;
        var b = (box.max - from) * inverse;
        var (near, far) = (Vector3.Min(a, b), Vector3.Max(a, b));
        float enter = MathF.Max(MathF.Max(near.X, near.Y), near.Z);
        float leave = MathF.Min(MathF.Min(far.X, far.Y), far.Z);
        return leave >= 0f && enter <= leave && enter < reach;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    readonly bool Meets(Vector3 from, Vector3 ray, in Face face)
    {
        var p = Vector3.Cross(ray, face.ac);
        float determinant = Vector3.Dot(face.ab, p);
        if (MathF.Abs(determinant) < 1e-8f)
            return false;
        float scale = 1f / determinant;
        var s = from - face.a;
        float u = Vector3.Dot(s, p) * scale;
        if (u is < 0f or > 1f)
            return false;
        var q = Vector3.Cross(s, face.ab);
        float v = Vector3.Dot(ray, q) * scale;
        if (v < 0f || u + v > 1f)
            return false;
        float distance = Vector3.Dot(face.ac, q) * scale;
        return distance > 1e-3f && distance < reach;
    }

    // Corners at the same position get the same value, so that the mesh can be indexed.
    readonly byte[] Average()
    {
        var sums = new float[corners.normals.Length];
        var counts = new int[corners.normals.Length];
        for (int i = 0; i < ambient.Length; i++)
        {
            sums[corners.index[i]] += ambient[i];
            counts[corners.index[i]]++;
        }
        var average = new byte[sums.Length];
        for (int i = 0; i < sums.Length; i++)
            average[i] = (byte)math.clamp(sums[i] / counts[i] * 255f + 0.5f, 0f, 255f);
        return average;
    }

    static Cluster[] Clusters(MeshBuilder.Triangle[] triangles, Face[] faces)
    {
        var clusters = new List<Cluster>();
        for (int start = 0, end; start < triangles.Length; start = end)
        {
            Vector3 min = faces[start].a,
                max = min;
            for (end = start; end < triangles.Length && triangles[end].shape == triangles[start].shape; end++)
            for (int k = 0; k < 3; k++)
                (min, max) = (Vector3.Min(min, faces[end][k]), Vector3.Max(max, faces[end][k]));
            clusters.Add(new Cluster(start, end, min - new Vector3(1e-4f), max + new Vector3(1e-4f)));
        }
        return [.. clusters];
    }

    static Vector3 Simd(float3 v) => new(v.x, v.y, v.z);

    // Distributes the directions over the half sphere around +y, with more of them where light counts more.
    static Vector3[] Directions()
    {
        const float goldenAngle = 2.399963f;
        var all = new Vector3[rays];
        for (int i = 0; i < rays; i++)
        {
            float share = (i + 0.5f) / rays,
                r = MathF.Sqrt(share),
                angle = i * goldenAngle;
            all[i] = new Vector3(r * math.cos(angle), MathF.Sqrt(1f - share), r * math.sin(angle));
        }
        return all;
    }
}
