using Loam.ECS.Collections.LowLevel;
using Points = Loam.ECS.Collections.LowLevel.List<Hollin.float3>;

namespace Loam.ECS.Pathfinding;

// Stores the results as components. The caller still owns the path.
public sealed partial class PathfindingFeature
{
    public void SetPathNavMesh(in Entity entity, in Path path)
    {
        ref var allocator = ref world.GetState().allocator;
        var points = new Points(ref allocator, path.navMeshPoints!.Count);
        points.AddRange(ref allocator, path.navMeshPoints);
        entity.Set(new PathNavMesh { result = path.result, path = points });
        entity.Set<IsPathBuilt>(ComponentLifetime.NotifyAllSystems);
    }

    public void SetPathAstar(in Entity entity, in Path path, Constraint constraint, float3 from, float3 to, bool alignToGraphNodes)
    {
        var nodes = path.nodesModified!;
        var points = PoolListCopyable<float3>.Spawn(nodes.Count + 1);
        var indices = PoolListCopyable<int>.Spawn(nodes.Count);
        foreach (var node in nodes)
        {
            points.Add(node.worldPosition);
            indices.Add(node.index);
        }
        MoveStartTowards(from, points);
        var end = GetNearest(to);
        if (end.node != null && end.node.IsSuitable(constraint))
            points.Add(alignToGraphNodes ? end.worldPosition : to);
        if (usePathSmoothing)
        {
            var smooth = PathSmoothingUtils.Bezier(points, bezierCurveSubdivisions, bezierTangentLength);
            PoolListCopyable<float3>.Recycle(points);
            points = smooth;
        }
        ref var allocator = ref world.GetState().allocator;
        entity.Set(
            new AstarPath
            {
                result = path.result,
                path = new MemArrayAllocator<float3>(ref allocator, points.AsSpan()),
                nodes = new MemArrayAllocator<int>(ref allocator, indices.AsSpan()),
            }
        );
        entity.Set<IsPathBuilt>(ComponentLifetime.NotifyAllSystems);
        PoolListCopyable<float3>.Recycle(points);
        PoolListCopyable<int>.Recycle(indices);
    }

    public void SetPathFlowField(in Entity entity, in Path path, float3 from, float3 to, bool alignToGraphNodes, bool cacheEnabled)
    {
        if (alignToGraphNodes)
            to = GetNearest(to).worldPosition;
        entity.Set(
            new PathFlowField
            {
                flowField = new MemArrayAllocator<byte>(ref world.GetState().allocator, path.flowField.AsSpan()),
                from = from,
                to = to,
                cacheEnabled = cacheEnabled,
            }
        );
        entity.Set<IsPathBuilt>(ComponentLifetime.NotifyAllSystems);
    }

    // The path begins where its first leg passes the entity, not at the middle of the entity's cell.
    static void MoveStartTowards(float3 from, ListCopyable<float3> points)
    {
        if (points.Count < 2)
            return;
        var leg = points[1] - points[0];
        if (leg.lengthSquared >= float.Epsilon)
            points[0] += leg * (math.dot(from - points[0], leg) / leg.lengthSquared);
    }
}
