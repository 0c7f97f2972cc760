namespace Hollin.Modelling;

/// <summary>A skin spanned over rows of points: wings, fins.</summary>
public sealed class Sheet : Shape
{
    /// <summary>Rows of equal length, back to front when the columns run from left to right and the skin looks up.</summary>
    public required float3[][] points = [];

    protected override void Build(MeshBuilder mesh) => mesh.AddGrid(points, isClosed: false, stripesAndPaints);
}
