using Hollin;

namespace Orrery.Console;

/// <summary>A text with a shadow that is drawn over the finished frame. It is only painted again when it changes.</summary>
sealed class OverlayLabel(float size, int weight) : IDisposable
{
    readonly TextStyle style = new() { Size = size, Weight = weight };
    string painted = "";
    Texture? texture;
    float2 extent;

    /// <param name="anchor">The text's position in the area, from (0, 0) for the upper left to (1, 1) for the lower right corner.</param>
    /// <param name="shadow">Distance of the shadow to the right and down.</param>
    public void Draw(QuadBatch quads, string text, Rect area, float2 anchor, Color color, float shadow)
    {
        if (text.Length == 0)
            return;
        if (text != painted)
            Paint(text);
        var place = new Rect(area.x + (area.width - extent.x) * anchor.x, area.y + (area.height - extent.y) * anchor.y, texture!.width, texture.height);
        var whole = new Rect(0, 0, texture.width, texture.height);
        quads.Add(texture, place.Offset(new float2(shadow, shadow)), whole, Color.black);
        quads.Add(texture, place, whole, color);
    }

    public void Dispose()
    {
        texture?.Dispose();
        texture = null;
        painted = "";
    }

    void Paint(string text)
    {
        var painting = Engine.current.painting;
        var block = new TextBlock(painting, text, style, new TextFit(IsRich: false));
        extent = block.Size;
        int width = (int)MathF.Ceiling(extent.x) + 1,
            height = (int)MathF.Ceiling(extent.y) + 1;
        using var surface = painting.CreateSurface(width, height);
        block.Paint(surface.Begin(int2.zero, 1f, width, height), float2.zero, style);
        if (texture == null || texture.width != width || texture.height != height)
        {
            texture?.Dispose();
            texture = new Texture(width, height, name: "overlay text");
        }
        texture.Write(0, 0, width, height, surface.Pixels);
        painted = text;
    }
}
