namespace Hollin;

/// <summary>
/// Draws shapes, texts and pictures in units, x to the right and y down. Everything is drawn over what is there, with
/// smooth edges.
/// </summary>
public interface IPainter
{
    /// <summary>Keeps the movement and the clip until <see cref="Restore"/>.</summary>
    void Save();

    /// <summary>Goes back to the last <see cref="Save"/> or ends the last <see cref="BeginGroup"/>.</summary>
    void Restore();

    void Move(float2 by);

    /// <summary>Scales and turns what follows around a point.</summary>
    void Transform(float2 scale, float degrees, float2 around);

    void Clip(Rect area, float radius = 0);
    void Clip(VectorPath path);

    /// <summary>Draws what follows as one picture: half-transparent parts do not shine through each other. Ends with <see cref="Restore"/>.</summary>
    /// <param name="gray">0 keeps the colours, 1 takes them away.</param>
    /// <param name="light">Added to the colours, up to 1.</param>
    void BeginGroup(float opacity, float gray = 0, float light = 0);

    void Fill(Rect area, in Brush brush, float radius = 0);

    /// <summary>A line along the rectangle's edge, half of it inside.</summary>
    void Outline(Rect area, in Brush brush, float width, float radius = 0);

    void Fill(VectorPath path, in Brush brush);
    void Outline(VectorPath path, in Brush brush, float width, float dash = 0);

    /// <summary>The blurred shade, or glow, of a rounded rectangle.</summary>
    void Shadow(Rect area, float radius, Color color, float blur);

    /// <summary>An icon by its name, as large as the area's smaller side and in its middle.</summary>
    /// <param name="outline">Width of an edge around it.</param>
    void Icon(string name, Rect area, Color color, float outline = 0, Color outlineColor = default);

    /// <summary>Stretches the picture, or a part of it in its pixels, over the area. The tint multiplies its colours.</summary>
    void Draw(Picture picture, Rect area, Rect? part = null, Color? tint = null);

    /// <summary>Glyphs with their left end and baseline at the point. <paramref name="outline"/> draws only an edge of that width.</summary>
    void Draw(GlyphRun glyphs, float2 at, Color color, float outline = 0);
}
