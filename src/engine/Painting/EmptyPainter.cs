namespace Hollin;

/// <summary>Paints nothing. Tests override its methods to check what would be painted.</summary>
public class EmptyPainter : IPainter
{
    public void Save() { }

    public void Restore() { }

    public void Move(float2 by) { }

    public void Transform(float2 scale, float degrees, float2 around) { }

    public void Clip(Rect area, float radius) { }

    public void Clip(VectorPath path) { }

    public void BeginGroup(float opacity, float gray, float light) { }

    public void Fill(Rect area, in Brush brush, float radius) { }

    public void Outline(Rect area, in Brush brush, float width, float radius) { }

    public void Fill(VectorPath path, in Brush brush) { }

    public void Outline(VectorPath path, in Brush brush, float width, float dash) { }

    public void Shadow(Rect area, float radius, Color color, float blur) { }

    public void Icon(string name, Rect area, Color color, float outline, Color outlineColor) { }

    public void Draw(Picture picture, Rect area, Rect? part, Color? tint) { }

    public virtual void Draw(GlyphRun glyphs, float2 at, Color color, float outline) { }
}
