namespace Loam.ECS.Pathfinding;

/// <summary>Searches a grid from cell to cell, the cheapest way first.</summary>
public readonly struct PathfindingAstarProcessor : IPathfindingProcessor
{
    readonly struct EveryNeighbour : IGridSteps
    {
        public bool Follow(in GridSearch search, in GridNodeData from, int neighbour, out int reached)
        {
            reached = neighbour;
            return true;
        }
    }

    public void Reset() { }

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
        where TMod : struct, IPathModifier => GridSearch.Run(new EveryNeighbour(), pathfindingLogLevel, from, to, constraint, graph, pathModifier, threadIndex);
}
