using Hollin.Navigation;

namespace Loam.ECS.Pathfinding;

/// <summary>
/// The ground that units walk on, as a navigation mesh. Baked from static sources when the map is loaded, and again
/// whenever the buildings and fighting units on it have changed.
/// </summary>
public sealed partial class NavMeshGraph : Graph
{
    /// <summary>Extent of the ground in world units, around <see cref="Graph.graphCenter"/>.</summary>
    public int3 size { get; set; } = new(100, 1, 100);

    /// <summary>Not used here: the mesh covers <see cref="size"/>.</summary>
    public float3 scale { get; set; } = float3.one;

    /// <summary>Makes the whole box ground, at <see cref="floorHeight"/>.</summary>
    public bool buildFloor { get; set; }
    public int floorArea { get; set; }
    public float floorHeight { get; set; } = 0.1f;

    /// <summary>Identifies the graph's mesh. Each graph of a battle needs its own.</summary>
    public int agentTypeId { get; set; }
    public float agentClimb { get; set; }
    public float agentSlope { get; set; } = 45f;
    public float agentRadius { get; set; } = 0.5f;
    public float agentHeight { get; set; } = 1f;
    public float minRegionArea { get; set; } = 1f;
    public int tileSize { get; set; } = 1;
    public float voxelSize { get; set; } = 0.17f;

    /// <summary>The world in which paths on this graph are searched. The manager sets the same one for all its graphs.</summary>
    public NavMeshWorld navMeshWorld
    {
        get => query.world;
        set => query.world = value;
    }

    public NavMeshData? navMeshData { get; private set; }

    /// <summary>Hash of the transforms of all sources at the last update that compared them.</summary>
    public long lastGraphUpdateHash { get; private set; }

    /// <summary>Changes with each update of the mesh.</summary>
    public int meshVersion => navMeshData?.version ?? -1;

    readonly NavMeshQuery query = new(new NavMeshWorld());
    NavMeshSettings buildSettings;
    NavMeshHandle navMeshDataInstance;

    Bounds box => new(graphCenter, new float3(size.x, size.y, size.z) * 0.5f);

    public override bool ClampPosition(float3 worldPosition, Constraint constraint, out float3 position)
    {
        if (query.Sample(worldPosition, 1000f, agentTypeId, constraint.navMeshAreas, out position))
            return true;
        position = float3.zero;
        return false;
    }

    public override NodeInfo GetNearest(float3 worldPosition, Constraint constraint) =>
        ClampPosition(worldPosition, constraint, out var position) ? new NodeInfo { worldPosition = position, graph = this } : default;

    public override void GetNodesInBounds(ListCopyable<Node> output, Bounds bounds, Constraint constraint) =>
        throw new NotSupportedException("A navigation mesh has no nodes.");

    public override void Recycle()
    {
        OnRecycle();
        OnCleanUp();
    }

    public override void OnRecycle()
    {
        base.OnRecycle();
        RemoveMesh();
    }

    protected override void OnCleanUp() => RemoveMesh();

    protected override void OnDestroyed() => Recycle();

    /// <summary>The copy's mesh belongs to the copy's own world.</summary>
    protected override void OnCopyFrom(Graph other)
    {
        var source = (NavMeshGraph)other;
        size = source.size;
        scale = source.scale;
        floorHeight = source.floorHeight;
        buildFloor = source.buildFloor;
        floorArea = source.floorArea;
        (agentTypeId, agentClimb, agentSlope) = (source.agentTypeId, source.agentClimb, source.agentSlope);
        (agentRadius, agentHeight) = (source.agentRadius, source.agentHeight);
        tileSize = source.tileSize;
        minRegionArea = source.minRegionArea;
        voxelSize = source.voxelSize;
        buildSettings = source.buildSettings;
        CopySources(source);
        RemoveMesh();
        navMeshData = source.navMeshData?.Copy();
        lastGraphUpdateHash = source.lastGraphUpdateHash;
        AddCurrentNavMeshData();
    }

    void AddCurrentNavMeshData()
    {
        if (navMeshData == null)
            return;
        navMeshWorld.Remove(navMeshDataInstance);
        navMeshDataInstance = navMeshWorld.Add(navMeshData);
    }

    void RemoveMesh()
    {
        navMeshWorld.Remove(navMeshDataInstance);
        navMeshData = null;
        lastGraphUpdateHash = 0;
    }
}
