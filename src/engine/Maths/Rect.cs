/*
 * Stores a rectangle as its lower corner and size, and derives the upper edges on demand. The
 * constructor and FromEdges take negative sizes as they are, without swapping edges. Union treats
 * a width or height of zero or less as empty, which fits the zero sizes that Intersect returns.
 */
namespace Hollin;

/// <summary>An axis-aligned rectangle. <see cref="Contains"/> includes the lower edges and excludes the upper ones.</summary>
public struct Rect(float x, float y, float width, float height) : IEquatable<Rect>
{
    public float x = x,
        y = y,
        width = width,
        height = height;

    public readonly float xMax => x + width;
    public readonly float yMax => y + height;
    public readonly float2 position => new(x, y);
    public readonly float2 size => new(width, height);
    public readonly float2 center => new(x + width * 0.5f, y + height * 0.5f);

    public static Rect FromEdges(float left, float top, float right, float bottom) => new(left, top, right - left, bottom - top);

    public readonly bool Contains(float2 p) => p.x >= x && p.y >= y && p.x < x + width && p.y < y + height;

    /// <summary>
    /// The comparisons are strict, so rectangles that only share an edge, such as x from 0 to 10
    /// and from 10 to 20, don't overlap.
    /// </summary>
    public readonly bool Overlaps(Rect o) => o.x < x + width && x < o.x + o.width && o.y < y + height && y < o.y + o.height;

    /// <summary>
    /// A negative amount shrinks the rectangle and can make its size negative: width 10 inflated by
    /// -6 becomes -2.
    /// </summary>
    public readonly Rect Inflate(float by) => new(x - by, y - by, width + by * 2, height + by * 2);

    public readonly Rect Offset(float2 by) => new(x + by.x, y + by.y, width, height);

    /// <summary>The common area, or an empty rectangle if there is none.</summary>
    public readonly Rect Intersect(Rect o)
    {
        float left = MathF.Max(x, o.x),
            top = MathF.Max(y, o.y);
        // For x from 0 to 10 and from 5 to 15, left is 5 and the width is 10 - 5 = 5. Between
        // separate rectangles the difference is negative, and Max turns it into 0.
        return new Rect(left, top, MathF.Max(0, MathF.Min(xMax, o.xMax) - left), MathF.Max(0, MathF.Min(yMax, o.yMax) - top));
    }

    /// <summary>The smallest rectangle that contains both. Empty ones are ignored.</summary>
    public readonly Rect Union(Rect o)
    {
        // An empty rectangle would otherwise still stretch the result to its position. If both are
        // empty, the result is o.
        if (width <= 0 || height <= 0)
            return o;
        if (o.width <= 0 || o.height <= 0)
            return this;
        return FromEdges(MathF.Min(x, o.x), MathF.Min(y, o.y), MathF.Max(xMax, o.xMax), MathF.Max(yMax, o.yMax));
    }

    public static bool operator ==(Rect a, Rect b) => a.x == b.x && a.y == b.y && a.width == b.width && a.height == b.height;

    public static bool operator !=(Rect a, Rect b) => !(a == b);

    public readonly bool Equals(Rect other) => this == other;

    public override readonly bool Equals(object? other) => other is Rect o && this == o;

    public override readonly int GetHashCode() => HashCode.Combine(x, y, width, height);

    public override readonly string ToString() => $"({x}, {y}, {width} x {height})";
}
