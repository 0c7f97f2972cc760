namespace Loam.ECS.Pathfinding;

/// <summary>Answers path requests and questions about the ground. The sub-feature for each kind of path runs right after it.</summary>
public sealed partial class PathfindingFeature : Feature
{
    /// <summary>The map's manager, set by the code that loads the map.</summary>
    [NotAuthored]
    public Pathfinding? pathfindingInstance;

    /// <summary>The entity that holds the components of path finding as a whole.</summary>
    [NotAuthored]
    public Entity pathfindingEntity;

    /// <summary>Rounds off the corners of paths over grid nodes.</summary>
    public bool usePathSmoothing;

    /// <summary>Each leg of a rounded path gets 2 to the power of this many points.</summary>
    public int bezierCurveSubdivisions = 2;

    /// <summary>How far the curves swing out, as a share of the neighbouring legs.</summary>
    public float bezierTangentLength = 0.2f;

    protected override void OnConstruct()
    {
        pathfindingInstance = null;
        AddSystem<SetPathfindingInstanceSystem>();
        AddSystem<BuildGraphsSystem>();
        AddSystem<PathfindingUpdateSystem>();
        // Filters only see components that were set after the filter was created.
        pathfindingEntity = world.AddEntity("Pathfinding");
        pathfindingEntity.Set<IsPathfinding>();
    }

    protected override void OnDeconstruct()
    {
        pathfindingInstance?.Recycle();
        pathfindingInstance = null;
    }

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

    public void SetInstance(Pathfinding? pathfinding) => pathfindingInstance = pathfinding;

    public Pathfinding? GetInstance() => pathfindingInstance;

    public Entity GetEntity() => pathfindingEntity;

    /// <summary>The manager that the battle searches, or null before the map is loaded.</summary>
    public Pathfinding? GetEntityInstance() => pathfindingEntity.IsAliveWithBoundsCheck() ? pathfindingEntity.Read<PathfindingInstance>().pathfinding : null;

    /// <summary>Null without a manager, or if the graph is of another type.</summary>
    public T? GetGraphByIndex<T>(int index)
        where T : Graph => GetEntityInstance()?.graphs?[index] as T;

    public NodeInfo GetNearest(float3 worldPosition) => GetNearest(worldPosition, Constraint.Default);

    public NodeInfo GetNearest(float3 worldPosition, Constraint constraint) => GetEntityInstance()?.GetNearest(worldPosition, constraint) ?? default;

    public float3 ClampPosition(float3 worldPosition) => ClampPosition(worldPosition, Constraint.Default);

    public float3 ClampPosition(float3 worldPosition, Constraint constraint) => GetEntityInstance()?.ClampPosition(worldPosition, constraint) ?? float3.zero;

    public void GetNodesInBounds(ListCopyable<Node> output, Bounds bounds) => GetNodesInBounds(output, bounds, Constraint.Empty);

    public void GetNodesInBounds(ListCopyable<Node> output, Bounds bounds, Constraint constraint) =>
        GetEntityInstance()?.GetNodesInBounds(output, bounds, constraint);

    public void UpdateGraphs(GraphUpdateObject graphUpdateObject) => GetEntityInstance()?.UpdateGraphs(graphUpdateObject);

    /// <summary>Searches at once. The caller recycles the path.</summary>
    public Path CalculatePath(float3 from, float3 to, Constraint constraint, bool cacheEnabled = false) =>
        GetEntityInstance()?.CalculatePath(from, to, constraint, new PathCornersModifier(), threadIndex: 0, cacheEnabled) ?? default;
}
