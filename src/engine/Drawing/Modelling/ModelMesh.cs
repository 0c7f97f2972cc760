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
}
