namespace Hollin.Navigation;

// Finds the corners that paths may turn at.
sealed partial class TileBuilder
{
    readonly PointSet corners = new();
    bool isExact;

    // A shortest path only turns at corners of obstacles. With upright rectangles on flat ground, all coordinates are exact and the corners are known.
    // Otherwise cuts end in rounded points near the corners, so every vertex at a wall counts.
    void CollectCorners(OutlineSet outlines, ReadOnlySpan<int> picked)
    {
        isExact = true;
        corners.Clear();
        foreach (int i in picked)
        {
            ref var outline = ref outlines.items[i];
            bool isWholeGround = !outline.isObstacle && outline.minX <= minX && outline.minZ <= minZ && outline.maxX >= maxX && outline.maxZ >= maxZ;
            isExact &= IsRectangle(outline, outlines) && (outline.isObstacle || isWholeGround);
        }
        if (!isExact)
            return;
        foreach (int i in picked)
            if (outlines.items[i].isObstacle)
                foreach (var p in outlines.points.AsSpan(outlines.items[i].first, outlines.items[i].count))
                    if (p.x >= minX && p.x <= maxX && p.y >= minZ && p.y <= maxZ)
                        corners.Add(p);
    }

    static bool IsRectangle(in Outline outline, OutlineSet outlines)
    {
        if (outline.count != 4)
            return false;
        foreach (var p in outlines.points.AsSpan(outline.first, 4))
            if (p.x != outline.minX && p.x != outline.maxX || p.y != outline.minZ && p.y != outline.maxZ)
                return false;
        return true;
    }

    // Both ends of a side, unless a neighbour of the same area starts there.
    void RememberWalls()
    {
        for (int i = 0; i < pieceCount; i++)
            if (pieces[i].area != Nothing)
                for (int from = pieces[i].first; from < pieces[i].first + pieces[i].count; from++)
                {
                    if (!sides[from].isOpenAtStart)
                        corners.Add(new int2(vertices[from].x, vertices[from].z));
                    if (!sides[from].isOpenAtEnd)
                        corners.Add(new int2(vertices[sides[from].end].x, vertices[sides[from].end].z));
                }
    }

    bool IsCorner(int vertex) => corners.Contains(new int2(vertices[vertex].x, vertices[vertex].z));
}
