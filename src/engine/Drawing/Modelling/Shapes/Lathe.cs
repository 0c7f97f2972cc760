namespace Hollin.Modelling;

/// <summary>An outline turned around the upright axis: cloaks, hats, towers, dishes.</summary>
public sealed class Lathe : Shape
{
    /// <summary>Pairs of radius and height, from the foot up; downwards the surface looks inward.</summary>
    public required float2[] outline = [];

    public int sides = 8;

    /// <summary>Degrees from and to, counted from +x towards +z. Left out, it goes all the way round.</summary>
    public float2? arc;

    /// <summary>Every second edge comes this much nearer to the axis: 0.1 for a tenth.</summary>
    public float flutes;

    /// <summary>How far the radius wanders like a shore, as a share of it.</summary>
    public float wander;

    protected override void Build(MeshBuilder mesh)
    {
        // A star has as many points from afar.
        int count = flutes > 0.3f && !mesh.isRound ? sides : SidesFor(mesh, sides);
        var rows = new float3[outline.Length][];
        for (int row = 0; row < rows.Length; row++)
        {
            rows[row] = new float3[arc == null ? count : count + 1];
            for (int column = 0; column < rows[row].Length; column++)
                rows[row][column] = Point(outline[row], column, count);
        }
        mesh.AddGrid(rows, arc == null, stripesAndPaints);
    }

    float3 Point(float2 corner, int column, int count)
    {
        float angle = arc is { } part ? math.lerp(part.x, part.y, column / (float)count) * math.degToRad : 2f * math.PI * (column + 0.5f) / count;
        float radius = corner.x * (column % 2 == 1 ? 1f - flutes : 1f) * (1f + wander * Waves(angle));
        return new float3(math.cos(angle) * radius, corner.y, math.sin(angle) * radius);
    }

    static float Waves(float angle) => math.sin(3f * angle + 0.6f) + 0.6f * math.sin(5f * angle + 2f) + 0.33f * math.sin(11f * angle);
}
