namespace Hollin.Modelling;

/// <summary>An outline that is rotated around the vertical axis: cloaks, hats, towers, dishes.</summary>
public sealed class Lathe : Shape
{
    /// <summary>Pairs of radius and height, from the bottom up. Where the outline goes down, the surface faces inwards.</summary>
    public required float2[] outline = [];

    public int sides = 8;

    /// <summary>Start and end angle in degrees, from +x towards +z. By default the whole circle.</summary>
    public float2? arc;

    /// <summary>How much closer to the axis every second edge is: 0.1 for a tenth.</summary>
    public float flutes;

    /// <summary>How irregular the radius is, as a share of it.</summary>
    public float wander;

    protected override void Build(MeshBuilder mesh)
    {
        // A star keeps all its points when it is drawn tiny.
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
