namespace Hollin.Modelling;

/// <summary>A surface over rows of points: wings, fins.</summary>
public sealed class Sheet : Shape
{
    /// <summary>
    /// Rows with equal numbers of points. If the columns run from left to right, the rows must run from back to front for a surface that faces up.
    /// </summary>
    public required float3[][] points = [];

    protected override void Build(MeshBuilder mesh) => mesh.AddGrid(points, isClosed: false, stripesAndPaints);
}
