namespace Loam.ECS.Pathfinding;

/// <summary>A way to search a graph.</summary>
public interface IPathfindingProcessor
{
    /// <summary>Forgets cached results.</summary>
    void Reset();

    /// <param name="threadIndex">Place of the search in its batch.</param>
    /// <param name="kilnEnabled">The search runs inside a tick, as one job.</param>
    /// <param name="cacheEnabled">The answer may come from a cache, and go there.</param>
    /// <returns>The caller recycles it.</returns>
    Path Run<TMod>(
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
        where TMod : struct, IPathModifier;
}

/// <summary>Works over a path that was found.</summary>
public interface IPathModifier
{
    Path Run(Path path, Constraint constraint);
}
