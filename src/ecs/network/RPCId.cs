namespace Loam.ECS;

/// <summary>The id of a registered remote call.</summary>
public readonly record struct RPCId(int v) : IComparable<RPCId>
{
    public int CompareTo(RPCId other) => v.CompareTo(other.v);

    public override string ToString() => v.ToString();

    public static implicit operator int(RPCId id) => id.v;

    public static implicit operator RPCId(int v) => new(v);
}
