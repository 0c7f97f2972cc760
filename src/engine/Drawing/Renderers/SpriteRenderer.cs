namespace Hollin;

/// <summary>Draws a flat picture in the object's x-y plane.</summary>
public sealed class SpriteRenderer : Renderer
{
    public Sprite? sprite { get; set; }

    /// <summary>Faces the camera. The object's scale still applies.</summary>
    public bool facesCamera { get; set; }

    public bool isFlippedX { get; set; }
    public bool isFlippedY { get; set; }

    /// <summary>1 covers the background, 0 only adds light to it.</summary>
    public float cover { get; set; } = 1f;

    protected internal override void GetReach(out float3 center, out float radius)
    {
        center = prop.position;
        var scale = prop.worldScale;
        radius = sprite == null ? 0f : (sprite.size.x * math.abs(scale.x) + sprite.size.y * math.abs(scale.y)) * math.max(1f, sprite.pivot.length);
    }

    protected internal override void Draw(DrawContext context)
    {
        if (sprite == null || color.a <= 0f)
            return;
        var transform = prop.localToWorld;
        var (x, y) = (transform.c0.xyz, transform.c1.xyz);
        if (facesCamera)
        {
            var scale = prop.worldScale;
            (x, y) = (context.right * scale.x, context.up * scale.y);
        }
        (x, y) = (x * sprite.size.x, y * sprite.size.y);
        var corner = transform.translation - x * sprite.pivot.x - y * sprite.pivot.y;
        var (texture, part) = (sprite.texture, sprite.part);
        float left = part.x / texture.width,
            right = part.xMax / texture.width,
            top = part.y / texture.height,
            bottom = part.yMax / texture.height;
        if (isFlippedX)
            (left, right) = (right, left);
        if (isFlippedY)
            (top, bottom) = (bottom, top);
        uint tint = QuadBatch.Pack(color, cover);
        var quads = context.quads;
        quads.Use(material, valuesOrNone);
        var corners = quads.AddQuad(texture);
        corners[0] = new QuadVertex(corner, new float2(left, bottom), tint);
        corners[1] = new QuadVertex(corner + x, new float2(right, bottom), tint);
        corners[2] = new QuadVertex(corner + x + y, new float2(right, top), tint);
        corners[3] = new QuadVertex(corner + y, new float2(left, top), tint);
    }
}
