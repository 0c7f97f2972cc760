namespace Hollin.Modelling;

/// <summary>A curved tube of changing width: arms, horns, poles, ropes, tentacles.</summary>
public sealed class Tube : Shape
{
    /// <summary>Points as x, y, z and radius. Both ends are open, so let them taper or hide them.</summary>
    public required float4[] path = [];

    public int sides = 4;

    protected override void Build(MeshBuilder mesh)
    {
        int columns = SidesFor(mesh, sides);
        var rows = new float3[path.Length][];
        var up = float3.zero;
        for (int row = 0; row < rows.Length; row++)
        {
            var along = math.normalize(path[Math.Min(row + 1, path.Length - 1)].xyz - path[Math.Max(row - 1, 0)].xyz);
            if (up == float3.zero)
                up = math.abs(along.y) < 0.9f ? float3.up : float3.right;
            var across = math.normalize(math.cross(up, along));
            up = math.normalize(math.cross(along, across));
            rows[row] = Circle(path[row], across, up, columns);
        }
        mesh.AddGrid(rows, isClosed: true, stripesAndPaints);
    }

    static float3[] Circle(float4 centre, float3 across, float3 up, int columns)
    {
        var points = new float3[columns];
        for (int i = 0; i < columns; i++)
        {
            float angle = 2f * math.PI * i / columns;
            points[i] = centre.xyz + (across * math.cos(angle) - up * math.sin(angle)) * centre.w;
        }
        return points;
    }
}
