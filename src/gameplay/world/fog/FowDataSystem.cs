namespace Orrery.Gameplay;

/// <summary>On the shared entity: the fog of the map that is played.</summary>
public struct FowDataSystem : IStructComponent
{
    public bool initialized;
    public FogMap map;

    /// <summary>World units for a node, along x and z.</summary>
    public float2 mapToWorldScale;

    /// <summary>The node over a point. The world's origin lies on the middle one; points beyond the fog belong to its border.</summary>
    public readonly int2 WorldToFogMapPosition(float3 position) =>
        new(NodeOf(position.x / mapToWorldScale.x, map.width), NodeOf(position.z / mapToWorldScale.y, map.height));

    static int NodeOf(float fromCentre, int nodes)
    {
        float p = fromCentre + nodes * 0.5f;
        // Clamped before the cast, which is only defined for what an integer can hold.
        return p >= 0f ? (int)math.min(p + 0.5f, nodes - 1) : 0;
    }
}
