namespace Hollin;

/// <summary>A box given by its centre and half its size; points on its faces are inside.</summary>
public struct Bounds(float3 center, float3 extents) : IEquatable<Bounds>
{
    public float3 center = center,
        extents = extents;

    public readonly float3 min => center - extents;
    public readonly float3 max => center + extents;
    public readonly float3 size => extents * 2f;

    public static Bounds FromMinMax(float3 min, float3 max) => new((min + max) * 0.5f, (max - min) * 0.5f);

    // PERF: side by side, since most points are out after the first one.
    public readonly bool Contains(float3 p) =>
        p.x >= center.x - extents.x
        && p.x <= center.x + extents.x
        && p.z >= center.z - extents.z
        && p.z <= center.z + extents.z
        && p.y >= center.y - extents.y
        && p.y <= center.y + extents.y;

    public readonly Bounds Encapsulate(float3 p) => FromMinMax(math.min(min, p), math.max(max, p));

    public static bool operator ==(Bounds a, Bounds b) => a.center == b.center && a.extents == b.extents;

    public static bool operator !=(Bounds a, Bounds b) => !(a == b);

    public readonly bool Equals(Bounds other) => this == other;

    public override readonly bool Equals(object? other) => other is Bounds o && this == o;

    public override readonly int GetHashCode() => HashCode.Combine(center, extents);
}
