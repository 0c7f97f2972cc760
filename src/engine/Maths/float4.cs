/*
 * Holds four floats, mainly as a column of float4x4 or a vector multiplied by one. In that use, w
 * decides whether the translation applies: 1 for a point, 0 for a direction. The operators treat w
 * like the other components.
 */
using System.Globalization;

namespace Hollin;

/// <summary>Four floats.</summary>
public struct float4(float x, float y, float z, float w) : IEquatable<float4>
{
    public float x = x,
        y = y,
        z = z,
        w = w;

    public static readonly float4 zero = default;

    public float4(float3 xyz, float w)
        : this(xyz.x, xyz.y, xyz.z, w) { }

    /// <summary>
    /// Drops w without dividing by it, so the result of a perspective projection needs that
    /// division separately.
    /// </summary>
    public readonly float3 xyz => new(x, y, z);

    public static float4 operator +(float4 a, float4 b) => new(a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w);

    public static float4 operator -(float4 a, float4 b) => new(a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w);

    public static float4 operator *(float4 a, float4 b) => new(a.x * b.x, a.y * b.y, a.z * b.z, a.w * b.w);

    public static float4 operator *(float4 a, float b) => new(a.x * b, a.y * b, a.z * b, a.w * b);

    public static bool operator ==(float4 a, float4 b) => a.x == b.x && a.y == b.y && a.z == b.z && a.w == b.w;

    public static bool operator !=(float4 a, float4 b) => !(a == b);

    /// <summary>
    /// Compares with float.Equals so that NaN matches itself, as hash tables need; == returns false
    /// for NaN.
    /// </summary>
    public readonly bool Equals(float4 other) => x.Equals(other.x) && y.Equals(other.y) && z.Equals(other.z) && w.Equals(other.w);

    public override readonly bool Equals(object? other) => other is float4 o && Equals(o);

    public override readonly int GetHashCode() => HashCode.Combine(x, y, z, w);

    public override readonly string ToString() => string.Create(CultureInfo.InvariantCulture, $"({x}, {y}, {z}, {w})");
}
