namespace Orrery.Gameplay.Common.Utils;

public static class PathfindingUtils
{
    /// <summary>The nearest point of the mesh within five units each way, or the position itself when there is none.</summary>
    public static float3 ClampToNavMesh(PathfindingFeature navigation, int areas, int agentTypeId, float3 position) =>
        navigation.GetEntityInstance()?.query.Map(position, new float3(5f), agentTypeId, areas).position ?? position;

    /// <summary>0 for the ground, 1 for the air, -1 for what has no graph.</summary>
    public static int GetGraphByLayer(Layer layer) => layer switch
    {
        Layer.Ground or Layer.Ground | Layer.Water => 0,
        Layer.Air => 1,
        _ => -1,
    };
}
