namespace Hollin.Modelling;

/// <summary>Simplifies a mesh for models that are drawn tiny, by merging corners that are close to each other.</summary>
static class ThinMesh
{
    /// <param name="cell">Maximum distance of merged corners, in the model's units.</param>
    public static ModelMesh Of(ModelMesh mesh, float cell)
    {
        var places = Join(mesh.vertices, cell);
        var vertices = new List<ModelVertex>();
        var known = new Dictionary<ModelVertex, ushort>();
        var indices = new List<ushort>();
        for (int i = 0; i < mesh.indices.Length; i += 3)
        {
            var corners = mesh.indices.AsSpan(i, 3);
            var (a, b, c) = (places[corners[0]], places[corners[1]], places[corners[2]]);
            if (a == b || b == c || c == a)
                continue;
            foreach (ushort corner in corners)
            {
                var vertex = mesh.vertices[corner];
                // The first of the merged corners sets the occlusion.
                var key = vertex with
                {
                    position = places[corner],
                    normal = default,
                    ambient = 0,
                };
                if (!known.TryGetValue(key, out ushort at))
                {
                    known[key] = at = (ushort)vertices.Count;
                    vertices.Add(vertex with { position = places[corner], normal = float3.zero });
                }
                vertices[at] = vertices[at] with { normal = vertices[at].normal + vertex.normal };
                indices.Add(at);
            }
        }
        return new ModelMesh([.. vertices.Select(static vertex => vertex with { normal = math.normalize(vertex.normal) })], [.. indices]);
    }

    // Corners with different paints are merged at the same position. Those with different motions stay separate.
    static float3[] Join(ModelVertex[] vertices, float cell)
    {
        (int, int, int, byte, float3) CellOf(ModelVertex vertex)
        {
            var at = vertex.position / cell;
            // Rounded so that left and right are symmetrical.
            return ((int)MathF.Round(at.x), (int)MathF.Floor(at.y), (int)MathF.Round(at.z), vertex.motion, vertex.pivot);
        }
        var middles = vertices.GroupBy(CellOf).ToDictionary(static one => one.Key, static one => Middle(one.ToArray()));
        return Array.ConvertAll(vertices, vertex => middles[CellOf(vertex)]);
    }

    static float3 Middle(ModelVertex[] vertices)
    {
        var sum = float3.zero;
        foreach (var vertex in vertices)
            sum += vertex.position;
        return sum / vertices.Length;
    }
}
