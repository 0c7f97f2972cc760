using System.Diagnostics;

namespace Loam.ECS.Pathfinding;

/// <summary>
/// Finds for every node of a grid the neighbour to step to on the way to the target: one search for any number of units.
/// </summary>
public readonly partial struct PathfindingFlowFieldProcessor : IPathfindingProcessor
{
    const int MaxCachedFields = 100,
        DroppedAtOnce = 10;

    readonly record struct Key(int buildNumber, Constraint constraint, int target);

    // Fields depend on the grid's build, the constraint and the target alone, so all battles of the process may share them.
    static readonly Dictionary<Key, BufferArray<byte>> pathCache = [];
    static readonly Queue<Key> pathCacheQueue = [];

    public void Reset() => ClearCache();

    /// <summary>Paths that were handed out keep their fields.</summary>
    public static void ClearCache()
    {
        pathCache.Clear();
        pathCacheQueue.Clear();
    }

    public Path Run<TMod>(
        LogLevel pathfindingLogLevel,
        float3 from,
        float3 to,
        Constraint constraint,
        Graph? graph,
        TMod pathModifier,
        int threadIndex = 0,
        bool kilnEnabled = true,
        bool cacheEnabled = false
    )
        where TMod : struct, IPathModifier
    {
        if (graph?.nodes == null || !GridSearch.FindEnds(graph, from, to, constraint, out _, out var end))
            return default;
        threadIndex = Math.Max(threadIndex, 0) & Pathfinding.THREADS_COUNT - 1;
        long start = Stopwatch.GetTimestamp();
        var path = new Path
        {
            result = PathCompleteState.Complete,
            graph = graph,
            cacheEnabled = cacheEnabled,
        };
        bool isLogged = (pathfindingLogLevel & LogLevel.Path) != 0;

        // A modifier with obstacles of its own gives a field that nobody else may use.
        bool isShared = cacheEnabled && kilnEnabled && graph is GridGraph && pathModifier is not PathCustomWalkableField;
        var key = new Key((graph as GridGraph)?.buildNumber ?? 0, constraint, end.index);
        if (isShared && pathCache.TryGetValue(key, out path.flowField))
        {
            if (isLogged)
                Logger.Log($"Path result {path.result}, cache in {(long)Stopwatch.GetElapsedTime(start).TotalMilliseconds}ms. \nThread Index: {threadIndex}");
            return path;
        }
        path.flowField = PoolArray<byte>.Spawn(graph.nodes.Count);
        int visited =
            kilnEnabled && graph is GridGraph grid
                ? FlowFieldKiln(grid, path.flowField.AsSpan(), end.index, constraint, pathModifier)
                : FlowField(graph, path.flowField.AsSpan(), end, constraint, threadIndex);
        if (isShared)
            Keep(key, path.flowField);
        if (isLogged)
            Logger.Log(
                $"Path result {path.result}, built in {Stopwatch.GetElapsedTime(start).TotalMilliseconds:0.##}ms. "
                    + $"Path length: (visited: {visited})\nThread Index: {threadIndex}"
            );
        return path;
    }

    // Dropped fields go to no pool, since paths may still hold them.
    static void Keep(Key key, BufferArray<byte> flowField)
    {
        if (pathCache.Count > MaxCachedFields)
            for (int i = 0; i < DroppedAtOnce; i++)
                pathCache.Remove(pathCacheQueue.Dequeue());
        pathCache.Add(key, flowField);
        pathCacheQueue.Enqueue(key);
    }
}
