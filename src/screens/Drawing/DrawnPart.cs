namespace Hollin.Screens;

/// <summary>
/// A part that the GPU draws anew each frame instead of keeping a painted picture: a texture, or many small things that
/// move. It has no children.
/// </summary>
public abstract class DrawnPart : Part
{
    /// <param name="quads">In pixels of the window.</param>
    /// <param name="area">The part's rectangle in pixels.</param>
    /// <param name="pixelsPerUnit">How large a unit of the part is just now.</param>
    /// <param name="clip">Nothing may be drawn outside.</param>
    protected internal abstract void Draw(QuadBatch quads, Rect area, float pixelsPerUnit, float opacity, Rect clip);

    /// <summary>Adds a stamp, stretched over the place.</summary>
    protected void AddStamp(QuadBatch quads, Stamp stamp, Rect place, Color tint, Rect clip)
    {
        if (Host is not { } stack)
            return;
        var texture = stack.Stamps.Get(stamp, out var part);
        // Enlarged, its edge would mix with the empty pixels around it.
        if (place.width > part.width * 1.5f || place.height > part.height * 1.5f)
            part = part.Inflate(-0.5f);
        AddClipped(quads, texture, place, part, tint, clip);
    }

    /// <summary>Adds a quad as far as it lies inside of the clip.</summary>
    protected internal static void AddClipped(QuadBatch quads, Texture? texture, Rect place, Rect part, Color tint, Rect clip)
    {
        var seen = place.Intersect(clip);
        if (seen.width <= 0 || seen.height <= 0)
            return;
        if (seen != place)
        {
            float sx = part.width / place.width, sy = part.height / place.height;
            part = new Rect(part.x + (seen.x - place.x) * sx, part.y + (seen.y - place.y) * sy, seen.width * sx, seen.height * sy);
        }
        quads.Add(texture, seen, part, tint);
    }
}
