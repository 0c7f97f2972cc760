namespace Hollin.Screens;

/// <summary>Shows what the GPU has drawn: a camera's target, a portrait. It follows each change by itself.</summary>
public class TextureView : DrawnPart
{
    /// <summary>Not owned: whoever made it disposes it, after the view has let go of it.</summary>
    public Texture? Texture { get; set { field = value; InvalidateLayout(); } }

    /// <summary>Render targets keep their lower row first.</summary>
    public bool IsUpsideDown { get; set; }

    public Color Tint { get; set; } = Color.white;

    protected override float2 MeasureContent(float2 room)
        => Texture == null ? float2.zero : new float2(Texture.width, Texture.height) / (Host?.PixelsPerUnit ?? 1);

    protected internal override void Draw(QuadBatch quads, Rect area, float pixelsPerUnit, float opacity, Rect clip)
    {
        if (Texture is not { id: not 0 } texture)
            return;
        var part = IsUpsideDown ? new Rect(0, texture.height, texture.width, -texture.height) : new Rect(0, 0, texture.width, texture.height);
        AddClipped(quads, texture, area, part, Tint.WithAlpha(Tint.a * opacity), clip);
    }
}
