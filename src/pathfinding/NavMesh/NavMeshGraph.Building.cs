using Hollin.Navigation;

namespace Loam.ECS.Pathfinding;

public sealed partial class NavMeshGraph
{
    /// <summary>What stands as long as the map: floor, obstacle tiles, meshes.</summary>
    readonly ListCopyable<NavMeshSource> buildSources = new(64);

    /// <summary>Sources that others have added one by one.</summary>
    readonly Dictionary<(Entity entity, int index), NavMeshSource> buildSourcesEntities = [];

    readonly ListCopyable<NavMeshSource> tempSources = new(64);

    public void AddBuildSource(in NavMeshSource source) => buildSources.Add(source);

    /// <exception cref="ArgumentException">The key is taken.</exception>
    public void AddBuildSource(Entity entity, int index, in NavMeshSource source) => buildSourcesEntities.Add((entity, index), source);

    public void RemoveBuildSource(Entity entity, int index) => buildSourcesEntities.Remove((entity, index));

    protected override void BuildNodes()
    {
        buildSources.Clear();
        if (buildFloor)
            AddBuildSource(
                NavMeshSource.Box(new float3(graphCenter.x, floorHeight, graphCenter.z), quaternion.identity, new float3(size.x, 0f, size.z), floorArea)
            );
    }

    protected override void BuildConnections()
    {
        buildSettings = new NavMeshSettings
        {
            agentType = agentTypeId,
            radius = agentRadius,
            height = agentHeight,
            climb = agentClimb,
            minRegionArea = minRegionArea,
            tileSize = tileSize,
            voxelSize = voxelSize,
        };
        navMeshData = NavMeshData.Bake(buildSettings, buildSources.AsSpan(), box);
        lastGraphUpdateHash = 0;
        Logger.Log($"EndBuild: {navMeshData}");
        AddCurrentNavMeshData();
        Logger.Log($"NavMeshGraph Hash: {HashOfMesh()}");
    }

    public override void BuildAreas() { }

    /// <summary>
    /// Brings the mesh to the static sources and these: what stands on the map in this tick. True when it has changed.
    /// Nothing happens when the places of all sources are those of the last call, whatever their sizes.
    /// </summary>
    public bool UpdateGraph(ReadOnlySpan<NavMeshSource> sources, ReadOnlySpan<NavMeshSource> sources2)
    {
        if (navMeshData == null)
            return false;
        Gather(sources);
        foreach (ref readonly var source in sources2)
            tempSources.Add(source);
        return UpdateWhenMoved(box);
    }

    /// <inheritdoc cref="UpdateGraph(ReadOnlySpan{NavMeshSource}, ReadOnlySpan{NavMeshSource})"/>
    public bool UpdateGraph(ReadOnlySpan<NavMeshSource> sources) => UpdateGraph(sources, []);

    /// <inheritdoc cref="UpdateGraph(ReadOnlySpan{NavMeshSource}, ReadOnlySpan{NavMeshSource})"/>
    public bool UpdateGraph(ListCopyable<NavMeshSource> sources, Bounds bounds)
    {
        if (navMeshData == null)
            return false;
        Gather(sources.AsSpan());
        return UpdateWhenMoved(bounds);
    }

    /// <summary>Brings the mesh to the static sources, those added for entities, and these, without asking whether anything has moved.</summary>
    public bool UpdateGraph(List<NavMeshSource>? sources = null) => UpdateGraph(sources, box);

    /// <inheritdoc cref="UpdateGraph(List{NavMeshSource})"/>
    public bool UpdateGraph(List<NavMeshSource>? sources, Bounds bounds)
    {
        if (navMeshData == null)
            return false;
        Gather([]);
        foreach (var source in buildSourcesEntities.Values)
            tempSources.Add(source);
        foreach (var source in sources ?? [])
            tempSources.Add(source);
        return navMeshData.Update(buildSettings, tempSources.AsSpan(), bounds);
    }

    void Gather(ReadOnlySpan<NavMeshSource> sources)
    {
        tempSources.Clear();
        tempSources.AddRange(buildSources);
        tempSources.EnsureCapacity(tempSources.Count + sources.Length);
        foreach (ref readonly var source in sources)
            tempSources.Add(source);
    }

    bool UpdateWhenMoved(Bounds bounds)
    {
        long hash = CalcHashCode(tempSources, 0, tempSources.Count);
        if (hash == lastGraphUpdateHash)
            return false;
        lastGraphUpdateHash = hash;
        return navMeshData!.Update(buildSettings, tempSources.AsSpan(), bounds);
    }

    /// <summary>Hash of the transforms of the sources from <paramref name="offset"/> up to, not including, <paramref name="count"/>.</summary>
    // 64 bits: with half of them, peers would part in one of some thousand battles, because one of them took two sets for the same.
    public static long CalcHashCode(ListCopyable<NavMeshSource> list, int offset, int count)
    {
        ulong hash = 23;
        for (int i = offset; i < count; i++)
        {
            ref readonly var transform = ref list[i].transform;
            hash = Mix(Mix(Mix(Mix(hash, transform.c0), transform.c1), transform.c2), transform.c3);
        }
        return (long)hash;
    }

    static ulong Mix(ulong hash, float4 column)
    {
        hash = (hash ^ BitConverter.SingleToUInt32Bits(column.x) ^ (ulong)BitConverter.SingleToUInt32Bits(column.y) << 32) * 0x9e3779b97f4a7c15;
        hash ^= hash >> 32;
        hash = (hash ^ BitConverter.SingleToUInt32Bits(column.z) ^ (ulong)BitConverter.SingleToUInt32Bits(column.w) << 32) * 0xbf58476d1ce4e5b9;
        return hash ^ hash >> 29;
    }

    void CopySources(NavMeshGraph source)
    {
        buildSources.CopyFrom(source.buildSources);
        buildSourcesEntities.Clear();
        foreach (var (key, value) in source.buildSourcesEntities)
            buildSourcesEntities.Add(key, value);
    }

    int HashOfMesh()
    {
        var vertices = new List<float3>();
        var indices = new List<int>();
        var areas = new List<int>();
        navMeshWorld.Triangulate(vertices, indices, areas);
        // Each number counts by its place: meshes are so even that their plain sums are all the same.
        int hash = 0;
        foreach (var vertex in vertices)
            hash = ((hash * 31 + Checksum.Of(vertex.x)) * 31 + Checksum.Of(vertex.y)) * 31 + Checksum.Of(vertex.z);
        foreach (int index in indices)
            hash = hash * 31 + index;
        foreach (int area in areas)
            hash = hash * 31 + area;
        return hash;
    }
}
