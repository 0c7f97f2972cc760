/*
 * Provides a mutable pair of floats whose operators return new values. The math class builds its
 * dot, distance, lerp and normalize functions on these operators and on the two length properties.
 * There are two kinds of equality, which differ only for NaN.
 */
using System.Globalization;

namespace Hollin;

/// <summary>
/// Two floats. Operations work on each component, and sums are evaluated from left to right, so the results are bit-identical on every machine.
/// </summary>
public struct float2(float x, float y) : IEquatable<float2>
{
    public float x = x,
        y = y;

    public static readonly float2 zero = default;
    public static readonly float2 one = new(1f, 1f);

    public float2(float both)
        : this(both, both) { }

    /// <summary>
    /// Enough for comparing distances, without the square root.
    /// </summary>
    public readonly float lengthSquared => x * x + y * y;
    public readonly float length => MathF.Sqrt(x * x + y * y);

    public static float2 operator +(float2 a, float2 b) => new(a.x + b.x, a.y + b.y);

    public static float2 operator -(float2 a, float2 b) => new(a.x - b.x, a.y - b.y);

    public static float2 operator -(float2 a) => new(-a.x, -a.y);

    public static float2 operator *(float2 a, float2 b) => new(a.x * b.x, a.y * b.y);

    public static float2 operator *(float2 a, float b) => new(a.x * b, a.y * b);

    public static float2 operator *(float a, float2 b) => new(a * b.x, a * b.y);

    /// <summary>
    /// A zero divisor doesn't throw. It gives infinity or NaN, which is why math.normalize checks
    /// the length first.
    /// </summary>
    public static float2 operator /(float2 a, float b) => new(a.x / b, a.y / b);

    public static float2 operator /(float2 a, float2 b) => new(a.x / b.x, a.y / b.y);

    public static bool operator ==(float2 a, float2 b) => a.x == b.x && a.y == b.y;

    public static bool operator !=(float2 a, float2 b) => !(a == b);

    /// <summary>
    /// Unlike ==, float.Equals treats NaN as equal to NaN, so a value with NaN can still be found
    /// as a key in a hash table.
    /// </summary>
    public readonly bool Equals(float2 other) => x.Equals(other.x) && y.Equals(other.y);

    public override readonly bool Equals(object? other) => other is float2 o && Equals(o);

    public override readonly int GetHashCode() => HashCode.Combine(x, y);

    public override readonly string ToString() => string.Create(CultureInfo.InvariantCulture, $"({x}, {y})");
}
