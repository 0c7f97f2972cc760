namespace Hollin.Modelling;

/// <summary>A thin flat piece with two faces: flags, fins, lit windows.</summary>
public sealed class Leaf : Shape
{
    /// <summary>The outline. The first point must see all others.</summary>
    public required float3[] points = [];

    protected override void Build(MeshBuilder mesh)
    {
        Fan(mesh, forwards: true);
        mesh.StartShape();
        Fan(mesh, forwards: false);
    }

    void Fan(MeshBuilder mesh, bool forwards)
    {
        for (int i = 1; i + 1 < points.Length; i++)
            mesh.Add(points[0], points[forwards ? i : i + 1], points[forwards ? i + 1 : i]);
    }
}
