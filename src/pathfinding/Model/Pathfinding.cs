using Hollin.Navigation;

namespace Loam.ECS.Pathfinding;

/// <summary>Owns the graphs of a battle and searches them. Main thread, in ticks and while a map loads.</summary>
public sealed partial class Pathfinding : Scenescript
{
    /// <summary>Maximum number of searches that can use the nodes at the same time.</summary>
    public const int THREADS_COUNT = 8;

    public struct ModificatorItem
    {
        public bool enabled;
        public GraphModifierBase? modifier;
    }

    /// <summary>Ordered by <see cref="Graph.index"/>.</summary>
    public List<Graph>? graphs { get; set; }

    public LogLevel logLevel { get; set; }

    /// <summary>Each battle gets its own copy.</summary>
    public bool clonePathfinding { get; set; }

    /// <summary>For questions about the ground beside paths. Jobs may share it to sample and map points.</summary>
    public NavMeshQuery query { get; } = new(new NavMeshWorld());

    /// <summary>The navigation meshes of all graphs. Graphs that are built by this manager add theirs.</summary>
    public NavMeshWorld navMeshWorld => query.world;

    /// <summary>Cleans up and builds all graphs.</summary>
    public void BuildAll()
    {
        if (graphs == null)
            return;
        foreach (var graph in graphs)
            graph.DoCleanUp();
        navMeshWorld.RemoveAll();
        foreach (var graph in graphs)
        {
            if (graph is NavMeshGraph navMesh)
                navMesh.navMeshWorld = navMeshWorld;
            graph.DoBuild();
        }
        if (dynamicModifiersList.Count > 0)
            ApplyModifiers();
    }

    public void BuildAreas()
    {
        foreach (var graph in graphs ?? [])
            graph.BuildAreas();
    }

    public void UpdateGraphs(GraphUpdateObject graphUpdateObject)
    {
        foreach (var graph in graphs ?? [])
            if (Admits(graphUpdateObject.graphMask, graph))
                graph.UpdateGraph(graphUpdateObject);
    }

    /// <summary>The nearest position on all allowed graphs. If several are equally near, the first graph wins. All zero if there is none.</summary>
    public NodeInfo GetNearest(float3 worldPosition, Constraint constraint)
    {
        NodeInfo nearest = default;
        float distance = float.MaxValue;
        foreach (var graph in graphs ?? [])
        {
            if (!constraint.Admits(graph))
                continue;
            var found = graph.GetNearest(worldPosition, constraint);
            if (found.graph == null || math.distancesq(found.worldPosition, worldPosition) >= distance)
                continue;
            distance = math.distancesq(found.worldPosition, worldPosition);
            nearest = found;
        }
        return nearest;
    }

    /// <summary>The nearest position on the allowed graphs, or zero if there is none.</summary>
    public float3 ClampPosition(float3 worldPosition, Constraint constraint)
    {
        var nearest = float3.zero;
        float distance = float.MaxValue;
        foreach (var graph in graphs ?? [])
        {
            if (
                !constraint.Admits(graph)
                || !graph.ClampPosition(worldPosition, constraint, out var position)
                || math.distancesq(position, worldPosition) >= distance
            )
                continue;
            distance = math.distancesq(position, worldPosition);
            nearest = position;
        }
        return nearest;
    }

    public void GetNodesInBounds(ListCopyable<Node> result, Bounds bounds, Constraint constraint)
    {
        foreach (var graph in graphs ?? [])
            if (constraint.Admits(graph))
                graph.GetNodesInBounds(result, bounds, constraint);
    }

    /// <summary>Creates another manager with copies of all graphs.</summary>
    public Pathfinding Clone()
    {
        var copy = new Sceneprop(prop.name).Add<Pathfinding>();
        copy.CopyFrom(this);
        return copy;
    }

    public void CopyFrom(Pathfinding other)
    {
        logLevel = other.logLevel;
        clonePathfinding = other.clonePathfinding;
        RecycleGraphs();
        if (other.graphs == null)
            return;
        graphs = [];
        foreach (var source in other.graphs)
        {
            var graph = (Graph)Activator.CreateInstance(source.GetType())!;
            prop.Add(graph);
            if (graph is NavMeshGraph navMesh)
                navMesh.navMeshWorld = navMeshWorld;
            graph.modifiers.AddRange(source.modifiers);
            graph.CopyFrom(source);
            graph.pathfindingLogLevel = logLevel;
            graphs.Add(graph);
        }
    }

    public static void ClearCache() => new PathfindingNavMeshProcessor().Reset();

    /// <summary>Frees all resources and destroys the scene object.</summary>
    public void Recycle()
    {
        ClearCache();
        logLevel = LogLevel.None;
        clonePathfinding = false;
        RecycleGraphs();
        if (this.IsAlive())
            prop.DestroyNow();
    }

    void RecycleGraphs()
    {
        foreach (var graph in graphs ?? [])
            graph.Recycle();
        graphs = null;
    }

    static bool Admits(long graphMask, Graph graph) => new Constraint { graphMask = graphMask }.Admits(graph);
}
