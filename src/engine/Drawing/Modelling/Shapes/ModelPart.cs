namespace Hollin.Modelling;

/// <summary>Includes another model.</summary>
public sealed class ModelPart : Shape
{
    public required ModelAsset? model;

    protected override void Build(MeshBuilder mesh)
    {
        foreach (var shape in model!.shapes)
            shape.AddTo(mesh);
    }
}
