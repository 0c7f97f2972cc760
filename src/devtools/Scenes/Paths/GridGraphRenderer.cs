using Hollin;
using Loam.ECS.Pathfinding;

namespace Orrery.Console;

/// <summary>Draws the cells of a grid graph and their connections flat on the ground.</summary>
public sealed class GridGraphRenderer : Renderer
{
    public enum DrawMode : byte
    {
        None = 0,

        /// <summary>Draws free cells in one colour, and eroded ones in amber, which is paler farther from the obstacle.</summary>
        Solid = 1,
        Areas = 2,
        Penalty = 3,
        Tags = 4,
        Height = 5,
    }

    static readonly Color free = Color.Hex("3E8F45"),
        unwalkable = Color.Hex("DC3A30"),
        link = Color.Hex("FFF3D6");
    static readonly Color low = Color.Hex("2E8BFF"),
        high = Color.Hex("FFC25E");

    public GridGraph? graph { get; set; }
    public DrawMode drawMode { get; set; }
    public bool drawNonwalkableNodes { get; set; }
    public bool drawConnections { get; set; }
    public bool drawConnectionsToUnwalkable { get; set; }

    protected override void GetReach(out float3 center, out float radius) => (center, radius) = (float3.zero, float.MaxValue);

    protected override void Draw(DrawContext context)
    {
        if (graph?.nodes is not { } nodes || drawMode == DrawMode.None)
            return;
        var quads = context.quads;
        quads.Use(material, valuesOrNone);
        float half = graph.nodeSize * 0.45f;
        foreach (GridNode node in nodes)
            if (node.walkable || drawNonwalkableNodes)
                AddQuad(quads, node.worldPosition, new float3(half, 0f, 0f), new float3(0f, 0f, half), node.walkable ? ColorOf(node) : unwalkable);
        if (!drawConnections)
            return;
        foreach (GridNode node in nodes)
            if (node.walkable || drawConnectionsToUnwalkable)
                foreach (var connection in node.connections)
                    if (connection.index >= 0 && (nodes[connection.index].walkable || drawConnectionsToUnwalkable))
                        AddLink(quads, node.worldPosition, nodes[connection.index].worldPosition);
    }

    Color ColorOf(GridNode node) =>
        drawMode switch
        {
            DrawMode.Areas => ColorOf(node.area),
            DrawMode.Tags => ColorOf(node.tag),
            DrawMode.Penalty => ColorBetween(graph!.minPenalty, graph.maxPenalty, node.penalty),
            DrawMode.Height => ColorBetween(graph!.minHeight, graph.maxHeight, node.height),
            _ => node.erosion == 0 ? free : Color.Lerp(high, free, (node.erosion - 1f) / (graph!.erosion + 1f)),
        };

    static Color ColorOf(int number) => Color.FromHsv(number * 0.618f % 1f, 0.6f, 0.8f);

    static Color ColorBetween(float min, float max, float value) => Color.Lerp(low, high, max > min ? (value - min) / (max - min) : 0f);

    // Each end draws its half, so that one-way connections are visible.
    void AddLink(QuadBatch quads, float3 from, float3 to)
    {
        var offset = (to - from) * 0.25f;
        var side = math.normalize(new float3(offset.z, 0f, -offset.x)) * (graph!.nodeSize * 0.03f);
        AddQuad(quads, from + offset, offset, side, link);
    }

    void AddQuad(QuadBatch quads, float3 center, float3 right, float3 up, Color tint)
    {
        uint packed = QuadBatch.Pack(tint * color);
        var corners = quads.AddQuad(null);
        corners[0] = new QuadVertex(center - right - up, float2.zero, packed);
        corners[1] = new QuadVertex(center + right - up, float2.zero, packed);
        corners[2] = new QuadVertex(center + right + up, float2.zero, packed);
        corners[3] = new QuadVertex(center - right + up, float2.zero, packed);
    }
}
