/*
 * Transforms points and directions by adding up columns weighted with the components of the
 * vector. Trs builds a matrix that scales first, then rotates, then translates.
 */
namespace Hollin;

/// <summary>A 4 x 4 matrix of columns; a point is transformed as <c>matrix * point</c>.</summary>
public struct float4x4(float4 c0, float4 c1, float4 c2, float4 c3)
{
    public float4 c0 = c0,
        c1 = c1,
        c2 = c2,
        c3 = c3;

    public static readonly float4x4 identity = new(new(1, 0, 0, 0), new(0, 1, 0, 0), new(0, 0, 1, 0), new(0, 0, 0, 1));

    /// <summary>
    /// Each of the first three columns is where a scaled axis ends up. With position (5, 0, 0), no
    /// rotation and scale 2, the point (1, 0, 0) goes to (7, 0, 0).
    /// </summary>
    public static float4x4 Trs(float3 position, quaternion rotation, float3 scale) =>
        new(
            new float4(rotation * new float3(scale.x, 0, 0), 0),
            new float4(rotation * new float3(0, scale.y, 0), 0),
            new float4(rotation * new float3(0, 0, scale.z), 0),
            new float4(position, 1)
        );

    public readonly float3 translation => c3.xyz;

    /// <summary>
    /// Ignores the bottom row, so it suits matrices whose bottom row is (0, 0, 0, 1), as from Trs.
    /// </summary>
    public readonly float3 TransformPoint(float3 p) => c0.xyz * p.x + c1.xyz * p.y + c2.xyz * p.z + c3.xyz;

    public readonly float3 TransformVector(float3 v) => c0.xyz * v.x + c1.xyz * v.y + c2.xyz * v.z;

    public static float4 operator *(float4x4 m, float4 v) => m.c0 * v.x + m.c1 * v.y + m.c2 * v.z + m.c3 * v.w;

    /// <summary>
    /// Transforms each column of b by a, so the product applies b first and then a.
    /// </summary>
    public static float4x4 operator *(float4x4 a, float4x4 b) => new(a * b.c0, a * b.c1, a * b.c2, a * b.c3);
}
