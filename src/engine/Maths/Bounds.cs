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

    public readonly bool Contains(float3 p)
    {
        var lo = min;
        var hi = max;
        return p.x >= lo.x && p.x <= hi.x && p.y >= lo.y && p.y <= hi.y && p.z >= lo.z && p.z <= hi.z;
    }

    public readonly Bounds Encapsulate(float3 p) => FromMinMax(math.min(min, p), math.max(max, p));

    public static bool operator ==(Bounds a, Bounds b) => a.center == b.center && a.extents == b.extents;

    public static bool operator !=(Bounds a, Bounds b) => !(a == b);

    public readonly bool Equals(Bounds other) => this == other;

    public override readonly bool Equals(object? other) => other is Bounds o && this == o;

    public override readonly int GetHashCode() => HashCode.Combine(center, extents);
}
