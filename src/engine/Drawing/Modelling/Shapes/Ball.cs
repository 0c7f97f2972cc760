namespace Hollin.Modelling;

/// <summary>An ellipsoid, or a slice of one.</summary>
public sealed class Ball : Shape
{
    /// <summary>Half its width, height and depth.</summary>
    public required float3 radius = float3.one;

    public int sides = 7;
    public int rings = 4;

    /// <summary>The visible slice, from 0 at the bottom to 1 at the top.</summary>
    public float2 slice = new(0f, 1f);

    protected override void Build(MeshBuilder mesh)
    {
        int columns = SidesFor(mesh, sides);
        var rows = new float3[mesh.Rings(rings) + 1][];
        for (int row = 0; row < rows.Length; row++)
        {
            float rise = math.PI * math.lerp(slice.x, slice.y, row / (rows.Length - 1f));
            rows[row] = new float3[columns];
            for (int column = 0; column < columns; column++)
            {
                float angle = 2f * math.PI * (column + 0.5f) / columns;
                rows[row][column] = new float3(math.sin(rise) * math.cos(angle), -math.cos(rise), math.sin(rise) * math.sin(angle)) * radius;
            }
        }
        mesh.AddGrid(rows, isClosed: true, stripesAndPaints);
    }
}
