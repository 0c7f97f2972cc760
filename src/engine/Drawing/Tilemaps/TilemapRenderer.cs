namespace Hollin;

/// <summary>Draws the tilemap of the same object flat on the ground, with its sprites or plain colours.</summary>
public sealed class TilemapRenderer : Renderer
{
    Tilemap? tilemap;

    protected internal override void GetReach(out float3 center, out float radius) => (center, radius) = (prop.position, float.MaxValue);

    protected internal override void Draw(DrawContext context)
    {
        tilemap ??= prop.Get<Tilemap>();
        if (tilemap == null)
            return;
        var layout = tilemap.layout;
        var transform = layout.prop.localToWorld;
        var (x, y) = (transform.TransformVector(float3.right) * layout.cellSize.x, transform.TransformVector(float3.forward) * layout.cellSize.y);
        var quads = context.quads;
        quads.Use(material, valuesOrNone);
        foreach (var (position, cell) in tilemap.shown)
        {
            var tint = cell.data.color * color;
            if (tint.a > 0f)
                AddCell(quads, cell, layout.CellCenterToWorld(position), x, y, QuadBatch.Pack(tint));
        }
    }

    static void AddCell(QuadBatch quads, in Tilemap.Cell cell, float3 center, float3 x, float3 y, uint tint)
    {
        var transform = cell.data.transform;
        var sprite = cell.data.sprite;
        var size = sprite == null ? new float2(1, 1) : sprite.size;
        var texture = sprite?.texture;
        var part = sprite?.part ?? default;
        float2 scale = texture == null ? new float2(0, 0) : new float2(1f / texture.width, 1f / texture.height);
        var corners = quads.AddQuad(texture);
        for (int i = 0; i < 4; i++)
        {
            bool isRight = i is 1 or 2,
                isUpper = i >= 2;
            var corner = transform.TransformPoint(new float3(isRight ? size.x : -size.x, isUpper ? size.y : -size.y, 0f) * 0.5f);
            var uv = new float2(isRight ? part.xMax : part.x, isUpper ? part.y : part.yMax) * scale;
            corners[i] = new QuadVertex(center + x * corner.x + y * corner.y, uv, tint);
        }
    }
}
