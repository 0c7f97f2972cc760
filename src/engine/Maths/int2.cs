/*
 * Provides exact integer pairs that convert to float2 without a cast. Equality, Equals and the
 * hash code use both components, so values can serve as keys, but changing a key's fields while it
 * is stored would make it unfindable.
 */
namespace Hollin;

/// <summary>Two integers: a cell, a size in pixels.</summary>
public struct int2(int x, int y) : IEquatable<int2>
{
    public int x = x,
        y = y;

    public static readonly int2 zero = default;
    public static readonly int2 one = new(1, 1);

    public static int2 operator +(int2 a, int2 b) => new(a.x + b.x, a.y + b.y);

    public static int2 operator -(int2 a, int2 b) => new(a.x - b.x, a.y - b.y);

    public static int2 operator -(int2 a) => new(-a.x, -a.y);

    public static int2 operator *(int2 a, int b) => new(a.x * b, a.y * b);

    /// <summary>
    /// Rounds towards zero, so -1 / 2 and 1 / 2 are both 0. A zero divisor throws.
    /// </summary>
    public static int2 operator /(int2 a, int b) => new(a.x / b, a.y / b);

    public static bool operator ==(int2 a, int2 b) => a.x == b.x && a.y == b.y;

    public static bool operator !=(int2 a, int2 b) => !(a == b);

    /// <summary>
    /// Floats hold integers exactly only up to 16,777,216; larger ones may be rounded.
    /// </summary>
    public static implicit operator float2(int2 a) => new(a.x, a.y);

    public readonly bool Equals(int2 other) => this == other;

    public override readonly bool Equals(object? other) => other is int2 o && this == o;

    public override readonly int GetHashCode() => unchecked(x * 73856093 ^ y * 19349663);

    public override readonly string ToString() => $"({x}, {y})";
}
