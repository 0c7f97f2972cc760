using Hollin.Navigation;

namespace Loam.ECS.Pathfinding;

public sealed partial class NavMeshGraph
{
    const ulong emptyHash = 23;

    /// <summary>Sources that never change during a battle: floor, obstacle tiles, meshes.</summary>
    readonly ListCopyable<NavMeshSource> buildSources = new(64);

    /// <summary>Sources that were added one by one.</summary>
    readonly Dictionary<(Entity entity, int index), NavMeshSource> buildSourcesEntities = [];

    readonly ListCopyable<NavMeshSource> tempSources = new(64);

    /// <summary>Hash of the transforms of <see cref="buildSources"/>. The hash of all sources starts with it.</summary>
    ulong hashOfBuildSources = emptyHash;

    public void AddBuildSource(in NavMeshSource source)
    {
        buildSources.Add(source);
        hashOfBuildSources = HashTransforms(hashOfBuildSources, new ReadOnlySpan<NavMeshSource>(in source));
    }

    /// <exception cref="ArgumentException">The key is taken.</exception>
    public void AddBuildSource(Entity entity, int index, in NavMeshSource source) => buildSourcesEntities.Add((entity, index), source);

    public void RemoveBuildSource(Entity entity, int index) => buildSourcesEntities.Remove((entity, index));

    protected override void BuildNodes()
    {
        buildSources.Clear();
        hashOfBuildSources = emptyHash;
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
    /// Updates the mesh to the static sources and the given ones, which stand on the map in this tick. Returns whether it has changed. Does nothing if the
    /// transforms of all sources are the same as in the last call, whatever their sizes.
    /// </summary>
    public bool UpdateGraph(ReadOnlySpan<NavMeshSource> sources, ReadOnlySpan<NavMeshSource> sources2) => UpdateWhenMoved(sources, sources2, box);

    /// <inheritdoc cref="UpdateGraph(ReadOnlySpan{NavMeshSource}, ReadOnlySpan{NavMeshSource})"/>
    public bool UpdateGraph(ReadOnlySpan<NavMeshSource> sources) => UpdateGraph(sources, []);

    /// <inheritdoc cref="UpdateGraph(ReadOnlySpan{NavMeshSource}, ReadOnlySpan{NavMeshSource})"/>
    public bool UpdateGraph(ListCopyable<NavMeshSource> sources, Bounds bounds) => UpdateWhenMoved(sources.AsSpan(), [], bounds);

    /// <summary>Updates the mesh to the static sources, those added for entities and the given ones, even if nothing has moved.</summary>
    public bool UpdateGraph(List<NavMeshSource>? sources = null) => UpdateGraph(sources, box);

    /// <inheritdoc cref="UpdateGraph(List{NavMeshSource})"/>
    public bool UpdateGraph(List<NavMeshSource>? sources, Bounds bounds)
    {
        if (navMeshData == null)
            return false;
        tempSources.CopyFrom(buildSources);
        foreach (var source in buildSourcesEntities.Values)
            tempSources.Add(source);
        foreach (var source in sources ?? [])
            tempSources.Add(source);
        return navMeshData.Update(buildSettings, tempSources.AsSpan(), bounds);
    }

    bool UpdateWhenMoved(ReadOnlySpan<NavMeshSource> sources, ReadOnlySpan<NavMeshSource> sources2, Bounds bounds)
    {
        if (navMeshData == null)
            return false;
        long hash = (long)HashTransforms(HashTransforms(hashOfBuildSources, sources), sources2);
        if (hash == lastGraphUpdateHash)
            return false;
        lastGraphUpdateHash = hash;
        tempSources.CopyFrom(buildSources);
        foreach (ref readonly var source in sources)
            tempSources.Add(source);
        foreach (ref readonly var source in sources2)
            tempSources.Add(source);
        return navMeshData.Update(buildSettings, tempSources.AsSpan(), bounds);
    }

    /// <summary>Hash of the transforms of the sources from <paramref name="offset"/> up to, not including, <paramref name="count"/>.</summary>
    public static long CalcHashCode(ListCopyable<NavMeshSource> list, int offset, int count) => (long)HashTransforms(emptyHash, list.AsSpan()[offset..count]);

    // With only 32 bits, two different sets would have the same hash in one of some thousand battles, and the peers would desync.
    static ulong HashTransforms(ulong hash, ReadOnlySpan<NavMeshSource> sources)
    {
        foreach (ref readonly var source in sources)
        {
            ref readonly var transform = ref source.transform;
            hash = Mix(Mix(Mix(Mix(hash, transform.c0), transform.c1), transform.c2), transform.c3);
        }
        return hash;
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
        hashOfBuildSources = source.hashOfBuildSources;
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
        // The position in the list counts too: meshes are so regular that plain sums would all be equal.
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
