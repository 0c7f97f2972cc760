namespace Hollin.Navigation;

/// <summary>A way over something that can't be walked on: a jump, a ladder, a ferry. It costs its straight length.</summary>
public struct NavMeshLink
{
    public float3 from,
        to;
    public bool isTwoWay;
    public int area;

    /// <summary>Ends farther than this from the mesh connect nothing.</summary>
    public float reach;
}

/// <summary>One direction of a link whose ends have found their polygons.</summary>
struct FoundLink
{
    public double fromX,
        fromZ,
        toX,
        toZ,
        length;
    public float3 from,
        to;
    public int fromPolygon,
        toPolygon,
        area;
}
