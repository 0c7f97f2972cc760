namespace Hollin.Navigation;

/// <summary>A connection over ground that can't be walked on: a jump, a ladder, a ferry. Its cost is its length.</summary>
public struct NavMeshLink
{
    public float3 from,
        to;
    public bool isTwoWay;
    public int area;

    /// <summary>An end that is farther than this from the mesh isn't connected.</summary>
    public float reach;
}

/// <summary>One direction of a link whose ends were found on the mesh.</summary>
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
