using Hollin;

namespace Loam.ECS;

/// <summary>Converts between the ground plane (x, z), the picture plane (x, y) and 3D space.</summary>
public static class HollinVectorExt
{
    public static float3 XY(this float2 v, float z = 0f) => new(v.x, v.y, z);

    public static float3 XZ(this float2 v, float y = 0f) => new(v.x, y, v.y);

    public static float2 XY(this float3 v) => new(v.x, v.y);

    public static float2 YZ(this float3 v) => new(v.y, v.z);

    public static float2 XZ(this float3 v) => new(v.x, v.z);

    public static int3 XY(this int2 v, int z = 0) => new(v.x, v.y, z);
}
