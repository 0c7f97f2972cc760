using Hollin.Navigation;

namespace Loam.ECS.Pathfinding;

[Flags]
public enum StraightPathFlags
{
    None = 0,
    Start = 1,
    End = 2,
    OffMeshConnection = 4,
}

public static class PathUtils
{
    /// <summary>Squared distance below which two points are the same.</summary>
    const float SamePoint = 9.9999994e-11f;

    /// <summary>
    /// The shortest way through a corridor of polygons. From the last corner, the portals narrow what can be seen; where
    /// one side would cross the other, the path turns at that side's end and looks ahead anew from there.
    /// </summary>
    /// <param name="straightPath">Gets the corners, both ends included.</param>
    /// <param name="vertexSide">Gets -1 for a turn to the left, 1 to the right, 0 for the end.</param>
    public static NavMeshStatus FindStraightPath(
        NavMeshQuery query,
        float3 startPos,
        float3 endPos,
        ReadOnlySpan<NavMeshPolygon> path,
        int pathSize,
        Span<NavMeshLocation> straightPath,
        Span<StraightPathFlags> straightPathFlags,
        Span<float> vertexSide,
        out int straightPathCount,
        int maxStraightPath
    )
    {
        straightPathCount = 0;
        if (pathSize < 1 || path[0].isNull)
        {
            straightPath[0] = default;
            return NavMeshStatus.Failure;
        }
        straightPath[0] = new NavMeshLocation(startPos, path[0]);
        straightPathFlags[0] = StraightPathFlags.Start;
        int count = 1,
            apexIndex = 0;
        if (pathSize > 1)
        {
            float3 apex = startPos,
                left = startPos,
                right = startPos;
            int leftIndex = -1,
                rightIndex = -1;
            for (int i = 1; i <= pathSize; i++)
            {
                // The mesh gives both ends as seen when walking. Computing left and right again would confuse them for a portal that is seen edge-on.
                var (newLeft, newRight) = (endPos, endPos);
                if (i < pathSize && !query.Portal(path[i - 1], path[i], out newLeft, out newRight))
                    return NavMeshStatus.Failure;
                bool isRightOverLeft = GeometryUtils.Perp2D(left - apex, newRight - apex) < 0;
                if (isRightOverLeft || GeometryUtils.Perp2D(right - apex, newLeft - apex) > 0)
                {
                    var (corner, cornerIndex) = isRightOverLeft ? (left, leftIndex) : (right, rightIndex);
                    count = RetracePortals(query, apexIndex, cornerIndex, path, count, corner, straightPath, straightPathFlags, maxStraightPath);
                    vertexSide[count - 1] = isRightOverLeft ? -1f : 1f;
                    if (count == maxStraightPath)
                    {
                        straightPathCount = count;
                        return NavMeshStatus.Success;
                    }
                    apex = left = right = corner;
                    i = apexIndex = cornerIndex;
                    continue;
                }
                if (GeometryUtils.Perp2D(left - apex, newLeft - apex) >= 0)
                    (left, leftIndex) = (newLeft, i);
                if (GeometryUtils.Perp2D(right - apex, newRight - apex) <= 0)
                    (right, rightIndex) = (newRight, i);
            }
        }
        // The end is added only once, below.
        if (math.distancesq(straightPath[count - 1].position, endPos) < SamePoint)
            count--;
        count = RetracePortals(query, apexIndex, pathSize - 1, path, count, endPos, straightPath, straightPathFlags, maxStraightPath);
        vertexSide[count - 1] = 0f;
        if (count < maxStraightPath)
            straightPathFlags[count - 1] = StraightPathFlags.End;
        straightPathCount = count;
        return NavMeshStatus.Success;
    }

    // Adds the corner, and before it the portal ends on the way there.
    static int RetracePortals(
        NavMeshQuery query,
        int startIndex,
        int endIndex,
        ReadOnlySpan<NavMeshPolygon> path,
        int count,
        float3 termPos,
        Span<NavMeshLocation> straightPath,
        Span<StraightPathFlags> straightPathFlags,
        int maxStraightPath
    )
    {
        for (int k = startIndex; k < endIndex - 1; k++)
        {
            if (path[k].kind == path[k + 1].kind || !query.Portal(path[k], path[k + 1], out var left, out var right))
                continue;
            var last = count > 0 ? straightPath[count - 1].position : termPos;
            GeometryUtils.SegmentSegmentCPA(out _, out var crossing, last, termPos, left, right);
            straightPath[count] = new NavMeshLocation(crossing, path[k + 1]);
            straightPathFlags[count] = FlagOf(path[k + 1]);
            if (++count == maxStraightPath)
                return count;
        }
        straightPath[count] = new NavMeshLocation(termPos, path[endIndex]);
        straightPathFlags[count] = FlagOf(path[endIndex]);
        return count + 1;
    }

    static StraightPathFlags FlagOf(NavMeshPolygon polygon) =>
        polygon.kind == NavMeshPolygonKind.Link ? StraightPathFlags.OffMeshConnection : StraightPathFlags.None;
}
