namespace Hollin;

/// <summary>The changed areas of a picture in whole pixels: a few rectangles, which are merged when they are close to each other.</summary>
public sealed class ChangedAreas(int maxAreas)
{
    readonly List<Rect> areas = [];

    public int count => areas.Count;

    public Rect this[int index] => areas[index];

    public List<Rect>.Enumerator GetEnumerator() => areas.GetEnumerator();

    /// <summary>Adds one pixel on each side, because smooth edges reach into it.</summary>
    public void Add(Rect pixels)
    {
        if (pixels.width <= 0 || pixels.height <= 0)
            return;
        var area = RoundOutwards(pixels);
        for (int near; (near = FindNear(area)) >= 0; areas.RemoveAt(near))
            area = area.Union(areas[near]);
        areas.Add(area);
    }

    /// <summary>The index of the rectangle to merge it with, or -1. Rectangles must not overlap, since transparent parts would be drawn twice there.</summary>
    int FindNear(Rect area)
    {
        int nearest = -1;
        float min = float.MaxValue;
        for (int i = 0; i < areas.Count; i++)
        {
            if (areas[i].Overlaps(area))
                return i;
            float both = Area(area) + Area(areas[i]),
                waste = Area(area.Union(areas[i])) - both;
            if (waste <= both * 0.1f)
                return i;
            if (waste < min)
                (nearest, min) = (i, waste);
        }
        return areas.Count < maxAreas ? -1 : nearest;
    }

    public bool Overlaps(Rect pixels)
    {
        foreach (var area in areas)
            if (area.Overlaps(pixels))
                return true;
        return false;
    }

    public void Clear() => areas.Clear();

    /// <summary>Rounded to whole pixels, because smooth edges reach into the next one.</summary>
    public static Rect RoundOutwards(Rect pixels) =>
        Rect.FromEdges(MathF.Floor(pixels.x) - 1, MathF.Floor(pixels.y) - 1, MathF.Ceiling(pixels.xMax) + 1, MathF.Ceiling(pixels.yMax) + 1);

    static float Area(Rect r) => r.width * r.height;
}
