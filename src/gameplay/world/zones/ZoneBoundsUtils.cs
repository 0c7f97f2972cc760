namespace Orrery.Gameplay;

/// <summary>Converts the cells of a zone to a small number of boxes, which make checks of positions faster.</summary>
public static class ZoneBoundsUtils
{
    public static List<Hollin.Bounds> ZonePointsToWorldBounds(IReadOnlyList<int3> points, MapsFeature mapsFeature)
    {
        var boxes = points.Select(point => new CellBox(point, int3.one)).ToList();
        CompressBounds(boxes);
        float half = mapsFeature.cellSize * 0.5f;
        var world = new List<Hollin.Bounds>(boxes.Count);
        foreach (var box in boxes)
        {
            var from = mapsFeature.CellToWorld(box.position);
            var to = mapsFeature.CellToWorld(box.max);
            // Units are on the navigation mesh, slightly above the ground.
            float top = from.y + box.size.z * mapsFeature.cellSize;
            world.Add(Hollin.Bounds.FromMinMax(new float3(from.x - half, from.y, from.z - half), new float3(to.x - half, top, to.z - half)));
        }
        return world;
    }

    /// <summary>Merges boxes that form a larger box together, until there are none left. The result depends on the order of the pairs.</summary>
    public static void CompressBounds(List<CellBox> boxes)
    {
        int start = 0;
        while (FindPair(boxes, start, out int a, out int b))
        {
            boxes[b] = Encapsulate(boxes[a], boxes[b]);
            boxes[a] = boxes[start];
            start++;
        }
        boxes.RemoveRange(0, start);
    }

    /// <summary>Whether the boxes touch with sides of the same size.</summary>
    public static bool HasSharedSide(CellBox a, CellBox b) =>
        (a.size.y == b.size.y && a.size.z == b.size.z && Touch(a, b, new int3(1, 0, 0)))
        || (a.size.x == b.size.x && a.size.z == b.size.z && Touch(a, b, new int3(0, 1, 0)))
        || (a.size.x == b.size.x && a.size.y == b.size.y && Touch(a, b, new int3(0, 0, 1)));

    static bool Touch(CellBox a, CellBox b, int3 axis) => a.position == Along(b, axis) || b.position == Along(a, axis);

    static int3 Along(CellBox box, int3 axis) => box.position + new int3(box.size.x * axis.x, box.size.y * axis.y, box.size.z * axis.z);

    static CellBox Encapsulate(CellBox a, CellBox b)
    {
        var min = new int3(math.min(a.position.x, b.position.x), math.min(a.position.y, b.position.y), math.min(a.position.z, b.position.z));
        var max = new int3(math.max(a.max.x, b.max.x), math.max(a.max.y, b.max.y), math.max(a.max.z, b.max.z));
        return new CellBox(min, max - min);
    }

    static bool FindPair(List<CellBox> boxes, int start, out int first, out int second)
    {
        for (first = start; first < boxes.Count; first++)
        for (second = first + 1; second < boxes.Count; second++)
            if (HasSharedSide(boxes[first], boxes[second]))
                return true;
        second = 0;
        return false;
    }
}
