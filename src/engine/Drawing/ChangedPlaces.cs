namespace Hollin;

/// <summary>The changed areas of a picture in whole pixels: a few rectangles, which are merged when they are close to each other.</summary>
public sealed class ChangedPlaces(int most)
{
    readonly List<Rect> places = [];

    public int count => places.Count;

    public Rect this[int index] => places[index];

    public List<Rect>.Enumerator GetEnumerator() => places.GetEnumerator();

    /// <summary>Adds one pixel on each side, because smooth edges reach into it.</summary>
    public void Add(Rect pixels)
    {
        if (pixels.width <= 0 || pixels.height <= 0)
            return;
        var place = Around(pixels);
        for (int near; (near = FindNear(place)) >= 0; places.RemoveAt(near))
            place = place.Union(places[near]);
        places.Add(place);
    }

    /// <summary>The index of the rectangle to merge it with, or -1. Rectangles must not overlap, since transparent parts would be drawn twice there.</summary>
    int FindNear(Rect place)
    {
        int nearest = -1;
        float least = float.MaxValue;
        for (int i = 0; i < places.Count; i++)
        {
            if (places[i].Overlaps(place))
                return i;
            float both = Area(place) + Area(places[i]),
                waste = Area(place.Union(places[i])) - both;
            if (waste <= both * 0.1f)
                return i;
            if (waste < least)
                (nearest, least) = (i, waste);
        }
        return places.Count < most ? -1 : nearest;
    }

    public bool Overlaps(Rect pixels)
    {
        foreach (var place in places)
            if (place.Overlaps(pixels))
                return true;
        return false;
    }

    public void Clear() => places.Clear();

    /// <summary>Rounded to whole pixels, because smooth edges reach into the next one.</summary>
    public static Rect Around(Rect pixels) =>
        Rect.FromEdges(MathF.Floor(pixels.x) - 1, MathF.Floor(pixels.y) - 1, MathF.Ceiling(pixels.xMax) + 1, MathF.Ceiling(pixels.yMax) + 1);

    static float Area(Rect r) => r.width * r.height;
}
