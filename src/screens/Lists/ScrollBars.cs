namespace Hollin.Screens;

/// <summary>Thin lines at the edge that show the scroll position. Drawn by the GPU, because they move with each step.</summary>
sealed class ScrollBars(ScrollView view) : DrawnPart
{
    const float thickness = 6,
        minLength = 40;

    protected internal override void Draw(QuadBatch quads, Rect area, float pixelsPerUnit, float opacity, Rect clip)
    {
        var color = Theme.Light.WithAlpha(0.4f * opacity);
        float width = thickness * pixelsPerUnit;
        // Positions are rounded to whole pixels, so content that fits can seem one or two pixels too large.
        float min = 2.5f / pixelsPerUnit;
        if (view.Range.y > min)
        {
            var (from, length) = Thumb(view.Position.y, view.Range.y, view.Size.y);
            AddFill(quads, new Rect(area.xMax - width * 1.5f, area.y + from * pixelsPerUnit, width, length * pixelsPerUnit), color, clip);
        }
        if (view.Range.x > min)
        {
            var (from, length) = Thumb(view.Position.x, view.Range.x, view.Size.x);
            AddFill(quads, new Rect(area.x + from * pixelsPerUnit, area.yMax - width * 1.5f, length * pixelsPerUnit, width), color, clip);
        }
    }

    static (float from, float length) Thumb(float position, float range, float size)
    {
        float length = math.max(math.min(minLength, size), size * size / (size + range));
        return (position / range * (size - length), length);
    }
}
