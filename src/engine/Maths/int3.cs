/*
 * Provides exact integer triples that convert to float3 without a cast. Equals and == agree, since
 * integers have no NaN, and the hash code uses the same three components.
 */
namespace Hollin;

/// <summary>Three integers: a cell of a layered grid.</summary>
public struct int3(int x, int y, int z) : IEquatable<int3>
{
    public int x = x,
        y = y,
        z = z;

    public static readonly int3 zero = default;
    public static readonly int3 one = new(1, 1, 1);

    public static int3 operator +(int3 a, int3 b) => new(a.x + b.x, a.y + b.y, a.z + b.z);

    public static int3 operator -(int3 a, int3 b) => new(a.x - b.x, a.y - b.y, a.z - b.z);

    public static int3 operator *(int3 a, int b) => new(a.x * b, a.y * b, a.z * b);

    public static bool operator ==(int3 a, int3 b) => a.x == b.x && a.y == b.y && a.z == b.z;

    public static bool operator !=(int3 a, int3 b) => !(a == b);

    /// <summary>
    /// Components beyond 16,777,216 may be rounded, so different cells can become the same float3.
    /// </summary>
    public static implicit operator float3(int3 a) => new(a.x, a.y, a.z);

    public readonly bool Equals(int3 other) => this == other;

    public override readonly bool Equals(object? other) => other is int3 o && this == o;

    /// <summary>
    /// The products may wrap around, which unchecked allows even in a checked build. Separate
    /// factors keep swapped coordinates from hashing alike by design of the formula.
    /// </summary>
    public override readonly int GetHashCode() => unchecked(x * 73856093 ^ y * 19349663 ^ z * 83492791);

    public override readonly string ToString() => $"({x}, {y}, {z})";
}
