using Hollin;

namespace Loam.ECS;

/// <summary>A box on the ground plane.</summary>
/// <param name="extents">Half the size on each axis.</param>
public struct AABB2D(float2 center, float2 extents)
{
    public float2 center = center;
    public float2 extents = extents;

    public readonly float2 min => center - extents;
    public readonly float2 max => center + extents;
    public readonly float2 size => extents * 2f;

    /// <summary>Includes the edges.</summary>
    public readonly bool Contains(float2 point)
    {
        var (lower, upper) = (min, max);
        return point.x >= lower.x && point.x <= upper.x && point.y >= lower.y && point.y <= upper.y;
    }

    public readonly bool Contains(in AABB2D other) => Contains(other.min) && Contains(other.max);

    /// <summary>False for boxes that only touch.</summary>
    public readonly bool Intersects(in AABB2D other) =>
        MathF.Abs(center.x - other.center.x) < extents.x + other.extents.x && MathF.Abs(center.y - other.center.y) < extents.y + other.extents.y;

    /// <summary>True for boxes that only touch, even if rounding has separated them slightly.</summary>
    internal readonly bool Touches(in AABB2D other)
    {
        var reach = (extents + other.extents) * 1.00001f;
        return MathF.Abs(center.x - other.center.x) <= reach.x && MathF.Abs(center.y - other.center.y) <= reach.y;
    }
}
