namespace Loam.ECS.Pathfinding;

/// <summary>Sets the map's manager on the path-finding entity as soon as it exists.</summary>
sealed class SetPathfindingInstanceSystem : SystemBase, ISystemFilter
{
    PathfindingFeature feature = null!;

    public override void OnConstruct() => this.GetFeature(out feature);

    public Filter CreateFilter() => Filter.Create("Filter-SetPathfindingInstanceSystem").With<IsPathfinding>().Without<HasPathfindingInstance>().Push();

    public void AdvanceTick(in Entity entity, in float deltaTime)
    {
        if (feature.pathfindingInstance is not { } instance)
            return;
        entity.Set(new PathfindingInstance { pathfinding = instance.clonePathfinding ? instance.Clone() : instance });
        entity.Set<HasPathfindingInstance>();
        entity.Set<BuildAllGraphs>();
    }
}

sealed class BuildGraphsSystem : SystemBase, ISystemFilter
{
    PathfindingFeature feature = null!;

    // Graphs survive a rollback, so they needn't be built again when the tick is repeated.
    bool isBuilt;

    public override void OnConstruct() => this.GetFeature(out feature);

    public Filter CreateFilter() =>
        Filter.Create("Filter-BuildGraphsSystem").With<IsPathfinding>().With<HasPathfindingInstance>().With<BuildAllGraphs>().Push();

    public void AdvanceTick(in Entity entity, in float deltaTime)
    {
        if (!isBuilt)
        {
            entity.Read<PathfindingInstance>().pathfinding?.BuildAll();
            isBuilt = feature.pathfindingInstance is not { clonePathfinding: true };
        }
        Logger.Log($"Graph built tick: {world.GetCurrentTick()}");
        entity.Set<IsAllGraphsBuilt>(ComponentLifetime.NotifyAllSystems);
        entity.Remove<BuildAllGraphs>();
    }
}

/// <summary>Lets moving modifiers change the graphs.</summary>
sealed class PathfindingUpdateSystem : SystemBase, ISystemFilter
{
    public Filter CreateFilter() => Filter.Create("Filter-PathfindingUpdateSystem").With<IsPathfinding>().With<HasPathfindingInstance>().Push();

    public void AdvanceTick(in Entity entity, in float deltaTime) => entity.Read<PathfindingInstance>().pathfinding?.AdvanceTick(deltaTime);
}
