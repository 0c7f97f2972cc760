namespace Hollin.Screens;

/// <summary>A small picture that is painted once, and then drawn by the GPU any number of times. Keep the object, because it is the key.</summary>
/// <param name="size">In units.</param>
public sealed class Stamp(float2 size, Action<IPainter> paint)
{
    public float2 Size => size;

    internal void Paint(IPainter painter) => paint(painter);
}

/// <summary>Stores stamps in large textures, in the size in which the window shows them.</summary>
sealed class StampSheet(Engine engine) : IDisposable
{
    const int pageSize = 1024;

    readonly Dictionary<Stamp, (Texture page, Rect part)> places = [];
    readonly List<Texture> pages = [];
    int2 next;
    int lineHeight;
    float pixelsPerUnit;

    /// <summary>The texture of the stamp, with its rectangle there in pixels.</summary>
    public Texture Get(Stamp stamp, out Rect part)
    {
        if (!places.TryGetValue(stamp, out var place))
            places[stamp] = place = Add(stamp);
        part = place.part;
        return place.page;
    }

    public void Use(float newPixelsPerUnit)
    {
        if (newPixelsPerUnit == pixelsPerUnit)
            return;
        pixelsPerUnit = newPixelsPerUnit;
        Dispose();
    }

    public void Dispose()
    {
        foreach (var page in pages)
            page.Dispose();
        pages.Clear();
        places.Clear();
        (next, lineHeight) = (default, 0);
    }

    (Texture, Rect) Add(Stamp stamp)
    {
        int width = Math.Clamp((int)MathF.Round(stamp.Size.x * pixelsPerUnit), 1, pageSize - 2),
            height = Math.Clamp((int)MathF.Round(stamp.Size.y * pixelsPerUnit), 1, pageSize - 2);
        if (next.x + width + 2 > pageSize)
            (next, lineHeight) = (new int2(0, next.y + lineHeight), 0);
        if (pages.Count == 0 || next.y + height + 2 > pageSize)
        {
            pages.Add(new Texture(pageSize, pageSize, name: "stamps"));
            (next, lineHeight) = (default, 0);
        }
        // Each stamp has a transparent border of one pixel, so that its neighbours don't show.
        using var surface = engine.painting.CreateSurface(width + 2, height + 2);
        var painter = surface.Begin(new int2(-1, -1), pixelsPerUnit, width + 2, height + 2);
        // Stretched to whole pixels, so that no edge is half transparent.
        painter.Transform(new float2(width, height) / (stamp.Size * pixelsPerUnit), 0, float2.zero);
        stamp.Paint(painter);
        pages[^1].Write(next.x, next.y, width + 2, height + 2, surface.Pixels);
        var place = (pages[^1], new Rect(next.x + 1, next.y + 1, width, height));
        next = new int2(next.x + width + 2, next.y);
        lineHeight = Math.Max(lineHeight, height + 2);
        return place;
    }
}
