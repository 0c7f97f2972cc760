using Hollin;
using Orrery;

namespace Loam.ECS.Pathfinding.Features;

public sealed partial class PathfindingFeature
{
    /// <summary>World units of ground for each cell of a map.</summary>
    public float graphCellSize = 5f;

    /// <summary>
    /// Builds the graphs of a map that has just been loaded: those of the map's view, or plain ground and air of its size.
    /// </summary>
    public void BuildGraphs(MapData map)
    {
        pathfindingInstance ??= MakeGraphs(map);
        pathfindingEntity.Set<HasPathfindingInstance>();
        pathfindingEntity.Set(new PathfindingInstance { pathfinding = pathfindingInstance });
        pathfindingInstance.BuildAll();
        pathfindingEntity.Set<IsAllGraphsBuilt>(ComponentLifetime.NotifyAllSystems);
    }

    Pathfinding MakeGraphs(MapData map)
    {
        var prop = new Sceneprop("Pathfinding");
        var pathfinding = prop.Add<Pathfinding>();
        pathfinding.graphs = [MakeGraph(prop, map, 0, "Ground"), MakeGraph(prop, map, 1, "Air")];
        return pathfinding;
    }

    NavMeshGraph MakeGraph(Sceneprop prop, MapData map, int index, string name) => prop.Add<NavMeshGraph>(graph =>
    {
        graph.index = graph.agentTypeId = index;
        graph.graphName = name;
        graph.size = new int3((int)(map.size.x * graphCellSize), 1, (int)(map.sizeY * graphCellSize));
        graph.buildFloor = true;
    });
}
