namespace Hollin.Modelling;

/// <summary>Shapes that are placed, painted and moved together.</summary>
public sealed class Group : Shape
{
    public required Shape[] shapes = [];

    protected override void Build(MeshBuilder mesh)
    {
        foreach (var shape in shapes)
            shape.AddTo(mesh);
    }
}
