namespace Hollin.Modelling;

/// <summary>Makes a mesh for pictures in which a model is tiny: corners that can't be told apart there become one.</summary>
static class ThinMesh
{
    /// <param name="cell">How near to each other they lie, in the model's units.</param>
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
                // The first of those that have become one says how open the place is.
                var key = vertex with
                {
                    position = places[corner],
                    normal = default,
                    openness = 0,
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

    // Parts of different paint stay joined, and those that move apart stay apart.
    static float3[] Join(ModelVertex[] vertices, float cell)
    {
        (int, int, int, byte, float3) CellOf(ModelVertex vertex)
        {
            var at = vertex.position / cell;
            // Left and right alike.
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
