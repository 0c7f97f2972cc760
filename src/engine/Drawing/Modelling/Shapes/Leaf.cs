namespace Hollin.Modelling;

/// <summary>A thin flat surface that is visible from both sides: flags, fins, lit windows.</summary>
public sealed class Leaf : Shape
{
    /// <summary>The outline. A straight line from the first point to each other one must lie inside of it.</summary>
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
