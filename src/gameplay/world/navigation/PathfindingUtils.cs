namespace Orrery.Gameplay;

public static class PathfindingUtils
{
    /// <summary>The nearest point of the mesh within five units each way, or the position itself when there is none.</summary>
    public static float3 ClampToNavMesh(PathfindingFeature navigation, int areas, int agentTypeId, float3 position) =>
        navigation.GetEntityInstance()?.query.Map(position, new float3(5f), agentTypeId, areas).position ?? position;

    /// <summary>The same for a point that may lie anywhere on the map, or near it.</summary>
    /// <param name="from">Of several places that are about equally near, the one on this side.</param>
    public static float3 GetNearestOnNavMesh(PathfindingFeature navigation, int areas, int agentTypeId, float3 position, float3 from) =>
        navigation.GetEntityInstance()?.query.Map(position, new float3(100f), agentTypeId, areas, towards: from).position ?? position;

    /// <summary>Whether a unit can stand there, or within half a unit of it.</summary>
    public static bool IsOnNavMesh(PathfindingFeature navigation, int areas, int agentTypeId, float3 position)
    {
        if (navigation.GetEntityInstance() is not { } instance)
            return true;
        var found = instance.query.Map(position, new float3(0.5f, 5f, 0.5f), agentTypeId, areas);
        return !found.isNull;
    }

    /// <summary>0 for the ground, 1 for the air, -1 for what has no graph.</summary>
    public static int GetGraphByLayer(Layer layer) =>
        layer switch
        {
            Layer.Ground or Layer.Ground | Layer.Water => 0,
            Layer.Air => 1,
            _ => -1,
        };
}
