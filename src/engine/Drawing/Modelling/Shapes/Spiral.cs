namespace Hollin.Modelling;

/// <summary>The shell of a snail or nautilus, wound around the vertical axis, with a dark opening.</summary>
public sealed class Spiral : Shape
{
    /// <summary>From the axis to the outer edge at the opening.</summary>
    public required float radius = 1f;

    public float turns = 1.5f;

    /// <summary>The width of each turn relative to the previous one.</summary>
    public float growth = 2f;

    /// <summary>How far the tip rises for each unit of radius; 0 for a flat shell.</summary>
    public float rise;

    /// <summary>Height of the tube relative to its width.</summary>
    public float tallness = 1f;

    public int segmentsPerTurn = 9;
    public int sides = 6;

    /// <summary>The paint inside the opening.</summary>
    public Paint? mouth;

    protected override void Build(MeshBuilder mesh)
    {
        int last = (int)(turns * segmentsPerTurn);
        var rows = new float3[last + 1][];
        for (int row = 0; row <= last; row++)
            rows[row] = Section(row - last);
        mesh.AddGrid(rows, isClosed: true, stripesAndPaints);
        if (mouth != null)
            mesh.paint = mouth;
        CloseMouth(mesh, rows[last], rows[last - 1]);
    }

    float3[] Section(int stepsFromMouth)
    {
        float angle = 2f * math.PI * stepsFromMouth / segmentsPerTurn;
        float outer = radius * math.pow(growth, stepsFromMouth / (float)segmentsPerTurn);
        // Slightly wider than the distance between two turns, so that they touch.
        float tube = outer * (growth - 1f) / (growth + 1f) * 1.18f;
        var outward = new float3(math.cos(angle), 0f, math.sin(angle));
        var centre = outward * (outer - tube * 0.85f) + float3.up * ((radius - outer) * rise);
        var points = new float3[sides];
        for (int i = 0; i < sides; i++)
        {
            float around = 2f * math.PI * i / sides;
            points[i] = centre + (outward * math.cos(around) - float3.up * (math.sin(around) * tallness)) * tube;
        }
        return points;
    }

    static void CloseMouth(MeshBuilder mesh, float3[] rim, float3[] behind)
    {
        var centre = Centre(rim);
        var deep = math.lerp(centre, Centre(behind), 0.6f);
        mesh.StartShape();
        for (int i = 0; i < rim.Length; i++)
            mesh.Add(rim[i], deep, rim[(i + 1) % rim.Length]);
    }

    static float3 Centre(float3[] points)
    {
        var sum = float3.zero;
        foreach (var p in points)
            sum += p;
        return sum / points.Length;
    }
}
