namespace Loam.ECS.Pathfinding;

/// <summary>Finds out for a grid what stands on a place.</summary>
public interface IGroundProbe
{
    /// <summary>Whether anything on these layers reaches into the box.</summary>
    bool CheckBox(float3 center, float3 halfExtents, int layerMask);

    /// <summary>The first hit on the way down.</summary>
    /// <param name="halfExtents">Of the box that falls; zero for a thin ray.</param>
    bool CastDown(float3 origin, float3 halfExtents, float length, int layerMask, out float3 point, out int layer);
}

/// <summary>An endless floor and nothing on it.</summary>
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
