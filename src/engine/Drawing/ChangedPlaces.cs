namespace Hollin;

/// <summary>Where a picture has changed, in whole pixels: a few rectangles, which grow together when they are near.</summary>
public sealed class ChangedPlaces(int most)
{
    readonly List<Rect> places = [];

    public int count => places.Count;

    public Rect this[int index] => places[index];

    public List<Rect>.Enumerator GetEnumerator() => places.GetEnumerator();

    /// <summary>With one pixel around, into which smooth edges reach.</summary>
    public void Add(Rect pixels)
    {
        if (pixels.width <= 0 || pixels.height <= 0)
            return;
        var place = Around(pixels);
        for (int i = 0; i < places.Count; i++)
        {
            var both = place.Union(places[i]);
            if (places.Count < most && Area(both) > (Area(place) + Area(places[i])) * 1.2f)
                continue;
            place = both;
            places.RemoveAt(i);
            i = -1;
        }
        places.Add(place);
    }

    public void Clear() => places.Clear();

    /// <summary>Whole pixels. Smooth edges reach into the next one.</summary>
    public static Rect Around(Rect pixels) =>
        Rect.FromEdges(MathF.Floor(pixels.x) - 1, MathF.Floor(pixels.y) - 1, MathF.Ceiling(pixels.xMax) + 1, MathF.Ceiling(pixels.yMax) + 1);

    static float Area(Rect r) => r.width * r.height;
}
