namespace Loam.ECS.Pathfinding;

public static class PathSmoothingUtils
{
    /// <summary>A curve through all points, as a pooled list.</summary>
    /// <param name="subdivisions">Each leg gets 2 to the power of this many points.</param>
    public static ListCopyable<float3> Bezier(ListCopyable<float3> points, int subdivisions, float tangentLength)
    {
        int samples = Math.Max(0, 1 << Math.Max(subdivisions, 0));
        var smooth = PoolListCopyable<float3>.Spawn();
        for (int i = 0; i + 1 < points.Count; i++)
        {
            float3 before = points[Math.Max(i - 1, 0)],
                from = points[i],
                to = points[i + 1],
                after = points[Math.Min(i + 2, points.Count - 1)];
            for (int j = 0; j < samples; j++)
                smooth.Add(CubicBezier(from, from + tangentLength * (to - before), to + tangentLength * (from - after), to, (float)j / samples));
        }
        if (points.Count > 0)
            smooth.Add(points[points.Count - 1]);
        return smooth;
    }

    public static float3 CubicBezier(float3 p0, float3 p1, float3 p2, float3 p3, float t)
    {
        t = math.saturate(t);
        float u = 1f - t;
        return u * u * u * p0 + 3f * u * u * t * p1 + 3f * u * t * t * p2 + t * t * t * p3;
    }
}
