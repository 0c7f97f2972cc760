namespace Loam.ECS.Pathfinding.Features;

public sealed partial class PathfindingFeature
{
    /// <summary>Builds the graphs of the map that has just been loaded. Its view has set the manager before.</summary>
    public void BuildGraphs()
    {
        if (pathfindingInstance is not { } instance)
            throw new InvalidOperationException($"The map has no graphs. Its view must call {nameof(SetInstance)} when it is made.");
        pathfindingEntity.Set<HasPathfindingInstance>();
        pathfindingEntity.Set(new PathfindingInstance { pathfinding = instance });
        instance.BuildAll();
        pathfindingEntity.Set<IsAllGraphsBuilt>(ComponentLifetime.NotifyAllSystems);
    }
}
