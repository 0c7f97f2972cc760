/*
 * Provides the vector on which rotations, matrices and rays are built. Its operators return new
 * values and work on each component, so a * b is not a dot or cross product; those are in math.
 * The named axes are the ones that quaternion.Euler turns around.
 */
using System.Globalization;

namespace Hollin;

/// <summary>Three floats. In the world, y points up. Sums are evaluated from left to right, so the results are bit-identical on every machine.</summary>
public struct float3(float x, float y, float z) : IEquatable<float3>
{
    public float x = x,
        y = y,
        z = z;

    public static readonly float3 zero = default;
    public static readonly float3 one = new(1f, 1f, 1f);
    /// <summary>
    /// The axes are ordered so that math.cross(right, up) is forward and math.cross(up, forward) is
    /// right. quaternion.LookRotation relies on this, so changing the sign of one axis would mirror
    /// its results.
    /// </summary>
    public static readonly float3 up = new(0f, 1f, 0f);
    public static readonly float3 right = new(1f, 0f, 0f);
    public static readonly float3 forward = new(0f, 0f, 1f);

    public float3(float all)
        : this(all, all, all) { }

    public readonly float lengthSquared => x * x + y * y + z * z;
    public readonly float length => MathF.Sqrt(x * x + y * y + z * z);

    public static float3 operator +(float3 a, float3 b) => new(a.x + b.x, a.y + b.y, a.z + b.z);

    public static float3 operator -(float3 a, float3 b) => new(a.x - b.x, a.y - b.y, a.z - b.z);

    public static float3 operator -(float3 a) => new(-a.x, -a.y, -a.z);

    public static float3 operator *(float3 a, float3 b) => new(a.x * b.x, a.y * b.y, a.z * b.z);

    public static float3 operator *(float3 a, float b) => new(a.x * b, a.y * b, a.z * b);

    public static float3 operator *(float a, float3 b) => new(a * b.x, a * b.y, a * b.z);

    public static float3 operator /(float3 a, float b) => new(a.x / b, a.y / b, a.z / b);

    /// <summary>
    /// A zero component in b gives infinity or NaN in that component only.
    /// </summary>
    public static float3 operator /(float3 a, float3 b) => new(a.x / b.x, a.y / b.y, a.z / b.z);

    public static bool operator ==(float3 a, float3 b) => a.x == b.x && a.y == b.y && a.z == b.z;

    public static bool operator !=(float3 a, float3 b) => !(a == b);

    /// <summary>
    /// NaN equals NaN here but not with ==. Both treat 0 and -0 as equal, and so does the hash
    /// code.
    /// </summary>
    public readonly bool Equals(float3 other) => x.Equals(other.x) && y.Equals(other.y) && z.Equals(other.z);

    public override readonly bool Equals(object? other) => other is float3 o && Equals(o);

    public override readonly int GetHashCode() => HashCode.Combine(x, y, z);

    public override readonly string ToString() => string.Create(CultureInfo.InvariantCulture, $"({x}, {y}, {z})");
}
