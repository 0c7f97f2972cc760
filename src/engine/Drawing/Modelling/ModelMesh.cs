namespace Hollin.Modelling;

/// <summary>A built model in plain memory: what goes to the GPU, and what portraits measure.</summary>
public sealed record ModelMesh(ModelVertex[] vertices, ushort[] indices)
{
    public int triangles => indices.Length / 3;

    public Bounds bounds
    {
        get
        {
            var lo = vertices[0].position;
            var hi = lo;
            foreach (var v in vertices)
                (lo, hi) = (math.min(lo, v.position), math.max(hi, v.position));
            return Bounds.FromMinMax(lo, hi);
        }
    }

    /// <summary>The same with left and right exchanged.</summary>
    public ModelMesh Mirror()
    {
        var (points, corners) = ((ModelVertex[])vertices.Clone(), (ushort[])indices.Clone());
        foreach (ref var point in points.AsSpan())
            (point.position.x, point.normal.x, point.pivot.x) = (-point.position.x, -point.normal.x, -point.pivot.x);
        // Seen from outside, the corners still run clockwise.
        for (int i = 0; i < corners.Length; i += 3)
            (corners[i + 1], corners[i + 2]) = (corners[i + 2], corners[i + 1]);
        return new ModelMesh(points, corners);
    }
}
