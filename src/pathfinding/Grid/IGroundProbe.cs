namespace Loam.ECS.Pathfinding;

/// <summary>Tells a grid what stands at a position.</summary>
public interface IGroundProbe
{
    /// <summary>Whether anything on these layers reaches into the box.</summary>
    bool CheckBox(float3 center, float3 halfExtents, int layerMask);

    /// <summary>Finds the first hit on the way down.</summary>
    /// <param name="halfExtents">Of the falling box; zero for a thin ray.</param>
    bool CastDown(float3 origin, float3 halfExtents, float length, int layerMask, out float3 point, out int layer);
}

/// <summary>An endless empty floor.</summary>
public sealed class FlatGround(float height = 0f, int layer = 0) : IGroundProbe
{
    public bool CheckBox(float3 center, float3 halfExtents, int layerMask) => false;

    public bool CastDown(float3 origin, float3 halfExtents, float length, int layerMask, out float3 point, out int hitLayer)
    {
        point = new float3(origin.x, height, origin.z);
        hitLayer = layer;
        return (layerMask >> layer & 1) != 0;
    }
}
