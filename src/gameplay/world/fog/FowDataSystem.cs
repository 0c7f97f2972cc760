namespace Orrery.Gameplay;

/// <summary>On the shared entity: the fog of the current map.</summary>
public struct FowDataSystem : IStructComponent
{
    public bool initialized;
    public FogMap map;

    /// <summary>Size of a node in world units, along x and z.</summary>
    public float2 mapToWorldScale;

    /// <summary>Returns the node at a position. The world's origin is at the middle node. Positions outside the fog belong to its outermost nodes.</summary>
    public readonly int2 WorldToFogMapPosition(float3 position) =>
        new(NodeOf(position.x / mapToWorldScale.x, map.width), NodeOf(position.z / mapToWorldScale.y, map.height));

    static int NodeOf(float fromCentre, int nodes)
    {
        float p = fromCentre + nodes * 0.5f;
        // Clamped before the cast, which is undefined for values outside the range of an integer.
        return p >= 0f ? (int)math.min(p + 0.5f, nodes - 1) : 0;
    }
}
