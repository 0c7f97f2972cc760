namespace Hollin;

/// <summary>
/// Paints shapes, texts and pictures. Positions are in units, x to the right and y down. Everything is painted over the existing content, with smooth
/// edges.
/// </summary>
public interface IPainter
{
    /// <summary>Stores the transform and the clip until <see cref="Restore"/>.</summary>
    void Save();

    /// <summary>Restores the state of the last <see cref="Save"/>, or ends the last <see cref="BeginGroup"/>.</summary>
    void Restore();

    void Move(float2 by);

    /// <summary>Scales and rotates everything that follows around a point.</summary>
    void Transform(float2 scale, float degrees, float2 around);

    void Clip(Rect area, float radius = 0);
    void Clip(VectorPath path);

    /// <summary>
    /// Paints everything that follows as a single picture, so that transparent parts don't show through each other. Ends with <see cref="Restore"/>.
    /// </summary>
    /// <param name="gray">From 0 (all colours) to 1 (none).</param>
    /// <param name="light">Added to the colours, up to 1.</param>
    void BeginGroup(float opacity, float gray = 0, float light = 0);

    void Fill(Rect area, in Brush brush, float radius = 0);

    /// <summary>A line along the rectangle's edge, with half of its width inside.</summary>
    void Outline(Rect area, in Brush brush, float width, float radius = 0);

    void Fill(VectorPath path, in Brush brush);
    void Outline(VectorPath path, in Brush brush, float width, float dash = 0);

    /// <summary>The blurred shadow or glow of a rounded rectangle.</summary>
    void Shadow(Rect area, float radius, Color color, float blur);

    /// <summary>Draws an icon in the middle of the area, as large as its smaller side.</summary>
    /// <param name="outline">Width of the outline.</param>
    void Icon(string name, Rect area, Color color, float outline = 0, Color outlineColor = default);

    /// <summary>Stretches the picture, or a part of it in its pixels, to the area. Its colours are multiplied by the tint.</summary>
    void Draw(Picture picture, Rect area, Rect? part = null, Color? tint = null);

    /// <summary>Draws glyphs. The point is the left end of their baseline. <paramref name="outline"/> only draws an outline of this width.</summary>
    void Draw(GlyphRun glyphs, float2 at, Color color, float outline = 0);
}
