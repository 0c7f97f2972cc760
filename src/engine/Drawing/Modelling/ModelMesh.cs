namespace Hollin.Modelling;

/// <summary>The mesh of a model in ordinary memory, for upload to the GPU and for measuring portraits.</summary>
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

    /// <summary>Only the parts that stay in place, or only the others. Null if there are none.</summary>
    public ModelMesh? Part(bool isStill)
    {
        var corners = new List<ushort>();
        for (int i = 0; i < indices.Length; i += 3)
            if ((vertices[indices[i]].motion is (byte)Motion.Still or (byte)Motion.Bending) == isStill)
                corners.AddRange(indices.AsSpan(i, 3));
        if (corners.Count == 0 || corners.Count == indices.Length)
            return corners.Count == 0 ? null : this;
        ushort[] used = [.. corners.Distinct()];
        var places = used.Select(static (corner, place) => (corner, place)).ToDictionary(static one => one.corner, static one => (ushort)one.place);
        return new ModelMesh([.. used.Select(corner => vertices[corner])], [.. corners.Select(corner => places[corner])]);
    }

    /// <summary>The mesh with left and right swapped.</summary>
    public ModelMesh Mirror()
    {
        var (points, corners) = ((ModelVertex[])vertices.Clone(), (ushort[])indices.Clone());
        foreach (ref var point in points.AsSpan())
            (point.position.x, point.normal.x, point.pivot.x) = (-point.position.x, -point.normal.x, -point.pivot.x);
        // Keeps the corners clockwise when seen from outside.
        for (int i = 0; i < corners.Length; i += 3)
            (corners[i + 1], corners[i + 2]) = (corners[i + 2], corners[i + 1]);
        return new ModelMesh(points, corners);
    }
}
