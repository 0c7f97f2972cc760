using Hollin;
using Loam.ECS.Pathfinding;

namespace Orrery.Console;

/// <summary>Draws a navigation mesh flat on the ground, each polygon in a shade of its area's colour.</summary>
public sealed class NavMeshRenderer : Renderer
{
    static readonly Color[] colors = [Color.Hex("7FA04A"), Color.Hex("B04030"), Color.Hex("7FA04A"), Color.Hex("4A90C0"), Color.Hex("C0A070")];

    readonly List<float3> vertices = [];
    readonly List<int> indices = [],
        areas = [];
    int drawnVersion = -1;

    public NavMeshGraph? graph { get; set; }

    protected override void GetReach(out float3 center, out float radius) => (center, radius) = (float3.zero, float.MaxValue);

    protected override void Draw(DrawContext context)
    {
        if (graph?.navMeshData is not { } mesh)
            return;
        if (drawnVersion != mesh.version)
            ReadMesh();
        var quads = context.quads;
        quads.Use(material, valuesOrNone);
        for (int i = 0; i < areas.Count; i++)
        {
            // All triangles of a polygon share its first vertex.
            int first = indices[i * 3];
            float shade = 0.8f + first * 0.618f % 1f * 0.3f;
            var ground = colors[areas[i] % colors.Length];
            uint tint = QuadBatch.Pack(new Color(ground.r * shade, ground.g * shade, ground.b * shade, color.a));
            var corners = quads.AddQuad(null);
            for (int k = 0; k < 4; k++)
                corners[k] = new QuadVertex(vertices[indices[i * 3 + Math.Min(k, 2)]], float2.zero, tint);
        }
    }

    void ReadMesh()
    {
        vertices.Clear();
        indices.Clear();
        areas.Clear();
        graph!.navMeshData!.Triangulate(vertices, indices, areas);
        drawnVersion = graph.meshVersion;
    }
}
