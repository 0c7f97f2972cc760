namespace Hollin;

/// <summary>Draws a band along points, with mitred corners. Reuses its buffers.</summary>
sealed class Ribbon
{
    // Limits the length of a mitre, which would become very long at sharp turns.
    const float maxMitre = 2f;

    float3[] sides = new float3[16];
    float[] along = new float[16];

    /// <summary>The total length in units, set by <see cref="Measure"/>.</summary>
    public float length { get; private set; }

    /// <summary>The relative position of a point along the band, from 0 to 1.</summary>
    public float AlongAt(int point) => length > 0f ? along[point] / length : 0f;

    /// <param name="facing">The direction that the flat side of the band faces.</param>
    public void Measure(ReadOnlySpan<float3> points, bool isClosed, float3 facing)
    {
        if (sides.Length < points.Length + 1)
        {
            sides = new float3[points.Length * 2];
            along = new float[points.Length * 2];
        }
        length = 0f;
        int count = points.Length + (isClosed ? 1 : 0);
        for (int i = 0; i < count; i++)
        {
            var here = points[i % points.Length];
            if (i > 0)
                length += math.distance(points[i - 1], here);
            along[i] = length;
            var before =
                i > 0 ? points[i - 1]
                : isClosed ? points[^1]
                : here;
            var after =
                i + 1 < points.Length ? points[i + 1]
                : isClosed ? points[(i + 1) % points.Length]
                : here;
            sides[i] = Side(before, here, after, facing);
        }
    }

    /// <summary>Adds a quad between two points.</summary>
    public void AddSegment(
        QuadBatch quads,
        Texture? texture,
        int from,
        float3 start,
        float3 end,
        float startWidth,
        float endWidth,
        uint startColor,
        uint endColor,
        float repeats
    )
    {
        var (a, b) = (sides[from] * (startWidth * 0.5f), sides[from + 1] * (endWidth * 0.5f));
        float u = AlongAt(from) * repeats,
            v = AlongAt(from + 1) * repeats;
        var corners = quads.AddQuad(texture);
        corners[0] = new QuadVertex(start - a, new float2(u, 1), startColor);
        corners[1] = new QuadVertex(end - b, new float2(v, 1), endColor);
        corners[2] = new QuadVertex(end + b, new float2(v, 0), endColor);
        corners[3] = new QuadVertex(start + a, new float2(u, 0), startColor);
    }

    static float3 Side(float3 before, float3 here, float3 after, float3 facing)
    {
        var first = math.normalize(math.cross(here - before, facing));
        var second = math.normalize(math.cross(after - here, facing));
        if (first == float3.zero)
            return second;
        if (second == float3.zero)
            return first;
        var middle = math.normalize(first + second);
        float reach = math.dot(middle, first);
        return middle == float3.zero ? first : middle * math.min(maxMitre, 1f / math.max(reach, 0.01f));
    }
}
