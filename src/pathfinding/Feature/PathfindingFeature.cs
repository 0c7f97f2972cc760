using Orrery.Map;

namespace Loam.ECS.Pathfinding.Features;

/// <summary>Answers requests for paths.</summary>
public sealed class PathfindingFeature : Feature
{
    protected override void OnConstruct() { }

    /// <summary>Builds the graphs of a map that has just been loaded.</summary>
    public void BuildGraphs(MapData map) { }
}
