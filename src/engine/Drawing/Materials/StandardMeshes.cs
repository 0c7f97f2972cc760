namespace Hollin;

/// <summary>Simple shapes with a size of one unit, centred on the origin.</summary>
public sealed class StandardMeshes
{
    public Mesh box => field ??= MakeBox();

    /// <summary>Lies on the ground and faces up.</summary>
    public Mesh plane => field ??= MakePlane();

    public Mesh ball => field ??= MakeBall(16, 10);

    static Mesh MakeBox()
    {
        var vertices = new List<MeshVertex>();
        var indices = new List<ushort>();
        for (int axis = 0; axis < 3; axis++)
        for (int side = -1; side <= 1; side += 2)
        {
            var normal = new float3(axis == 0 ? side : 0, axis == 1 ? side : 0, axis == 2 ? side : 0);
            var u = new float3(normal.y, normal.z, normal.x);
            AddFace(vertices, indices, normal, u, math.cross(normal, u));
        }
        return Build("box", vertices, indices);
    }

    static Mesh MakePlane()
    {
        var vertices = new List<MeshVertex>();
        var indices = new List<ushort>();
        AddFace(vertices, indices, float3.up, float3.forward, float3.right);
        for (int i = 0; i < vertices.Count; i++)
            vertices[i] = vertices[i] with { position = vertices[i].position - float3.up * 0.5f };
        return Build("plane", vertices, indices);
    }

    static Mesh MakeBall(int around, int high)
    {
        var vertices = new List<MeshVertex>();
        var indices = new List<ushort>();
        for (int row = 0; row <= high; row++)
        for (int column = 0; column <= around; column++)
        {
            var (sinRow, cosRow) = MathF.SinCos(row * MathF.PI / high);
            var (sin, cos) = MathF.SinCos(column * 2f * MathF.PI / around);
            var normal = new float3(cos * sinRow, cosRow, sin * sinRow);
            vertices.Add(new MeshVertex(normal * 0.5f, normal, new float2(column / (float)around, row / (float)high)));
            if (row == high || column == around)
                continue;
            int a = row * (around + 1) + column,
                b = a + around + 1;
            indices.AddRange([(ushort)a, (ushort)(a + 1), (ushort)b, (ushort)(a + 1), (ushort)(b + 1), (ushort)b]);
        }
        return Build("ball", vertices, indices);
    }

    // cross(u, v) must point in the direction of the normal.
    static void AddFace(List<MeshVertex> vertices, List<ushort> indices, float3 normal, float3 u, float3 v)
    {
        int first = vertices.Count;
        for (int i = 0; i < 4; i++)
        {
            float x = i is 1 or 2 ? 0.5f : -0.5f,
                y = i >= 2 ? 0.5f : -0.5f;
            vertices.Add(new MeshVertex(normal * 0.5f + u * x + v * y, normal, new float2(x + 0.5f, 0.5f - y)));
        }
        indices.AddRange([(ushort)first, (ushort)(first + 1), (ushort)(first + 2), (ushort)first, (ushort)(first + 2), (ushort)(first + 3)]);
    }

    static Mesh Build(string name, List<MeshVertex> vertices, List<ushort> indices)
    {
        var bounds = new Bounds(vertices[0].position, float3.zero);
        foreach (var vertex in vertices)
            bounds = bounds.Encapsulate(vertex.position);
        return new Mesh(MeshVertex.layout, name) { bounds = bounds }
            .SetVertices<MeshVertex>(vertices.ToArray())
            .SetIndices(indices.ToArray());
    }
}
