namespace Hollin.Navigation;

/// <summary>The result of a search. A path that ends near its target is a success with <see cref="PartialResult"/>.</summary>
[Flags]
public enum NavMeshStatus : uint
{
    None = 0,
    PartialResult = 1u << 6,
    InProgress = 1u << 29,
    Success = 1u << 30,
    Failure = 1u << 31,
}

public enum NavMeshPolygonKind : byte
{
    Ground = 0,
    Link = 1,
}

/// <summary>A convex piece of ground, or a link. Valid until the mesh changes. The default value stands for none.</summary>
public readonly record struct NavMeshPolygon(ulong id)
{
    public bool isNull => id == 0;
    public NavMeshPolygonKind kind => index >> NavMeshData.TileShift == NavMeshData.LinkTile ? NavMeshPolygonKind.Link : NavMeshPolygonKind.Ground;

    internal NavMeshPolygon(int slot, int index)
        : this((ulong)(uint)(slot + 1) << 32 | (uint)index) { }

    internal int slot => (int)(id >> 32) - 1;
    internal int index => (int)(uint)id;
}

/// <summary>A point on the mesh, with its polygon.</summary>
public readonly record struct NavMeshLocation(float3 position, NavMeshPolygon polygon)
{
    public bool isNull => polygon.isNull;
}
