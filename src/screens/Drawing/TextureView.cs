namespace Hollin.Screens;

/// <summary>Shows what the GPU has drawn: a camera's target, a portrait. It follows each change by itself.</summary>
public class TextureView : DrawnPart
{
    /// <summary>Not owned: whoever made it disposes it, after the view has let go of it.</summary>
    public Texture? Texture
    {
        get;
        set
        {
            field = value;
            InvalidateLayout();
        }
    }

    /// <summary>Render targets keep their lower row first.</summary>
    public bool IsUpsideDown { get; set; }

    /// <summary>Left and right change places.</summary>
    public bool IsMirrored { get; set; }

    public Color Tint { get; set; } = Color.white;

    /// <summary>Only this part of the texture, in its pixels; null shows all of it.</summary>
    public Rect? Source { get; set; }

    protected override float2 MeasureContent(float2 room) =>
        Texture == null ? float2.zero : (Source?.size ?? new float2(Texture.width, Texture.height)) / (Host?.PixelsPerUnit ?? 1);

    protected internal override void Draw(QuadBatch quads, Rect area, float pixelsPerUnit, float opacity, Rect clip)
    {
        if (Texture is not { id: not 0 } texture)
            return;
        var part = Source ?? new Rect(0, 0, texture.width, texture.height);
        if (IsUpsideDown)
            part = new Rect(part.x, texture.height - part.y, part.width, -part.height);
        if (IsMirrored)
            part = new Rect(part.x + part.width, part.y, -part.width, part.height);
        AddClipped(quads, texture, area, part, Tint.WithAlpha(Tint.a * opacity), clip);
    }
}
