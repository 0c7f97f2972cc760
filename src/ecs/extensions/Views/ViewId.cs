namespace Loam.ECS;

/// <summary>The id of a registered view source; 0 for none.</summary>
public readonly struct ViewId(uint v) : IEquatable<ViewId>, IComparable<ViewId>
{
    public static readonly ViewId Zero = default;

    public readonly uint v = v;

    public static implicit operator ViewId(uint v) => new(v);

    public static implicit operator uint(ViewId id) => id.v;

    public bool Equals(ViewId other) => v == other.v;

    public override bool Equals(object? other) => other is ViewId id && Equals(id);

    public override int GetHashCode() => (int)v;

    public int CompareTo(ViewId other) => v.CompareTo(other.v);

    public override string ToString() => v.ToString();

    public static bool operator ==(ViewId a, ViewId b) => a.v == b.v;

    public static bool operator !=(ViewId a, ViewId b) => a.v != b.v;
}
