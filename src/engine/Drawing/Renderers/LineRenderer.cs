namespace Hollin;

/// <summary>A line through points in the world, whatever the object's own place.</summary>
public sealed class LineRenderer : Renderer
{
    readonly Ribbon ribbon = new();
    float3[] points = [];
    Bounds bounds;

    public int pointCount { get; private set; }

    /// <summary>Goes on from the last point to the first.</summary>
    public bool isClosed { get; set; }

    /// <summary>Along the line from 0 to 1, in units; times <see cref="widthMultiplier"/>.</summary>
    public Curve widthCurve { get; set; } = Curve.Constant(1f);

    public float widthMultiplier { get; set; } = 1f;

    /// <summary>Along the line from 0 to 1, times the renderer's colour.</summary>
    public Gradient gradient { get; set; } = new();

    /// <summary>1 covers what is behind, 0 only adds light to it.</summary>
    public float cover { get; set; } = 1f;

    /// <summary>Lies flat with this direction up; null turns it towards the camera.</summary>
    public float3? normal { get; set; }

    /// <summary>Drawn along the line, its left edge at the start.</summary>
    public Texture? texture { get; set; }

    /// <summary>Units after which the texture begins again; 0 stretches it once over the whole line.</summary>
    public float textureLength { get; set; }

    public ReadOnlySpan<float3> positions => points.AsSpan(0, pointCount);

    /// <summary>Copies the points.</summary>
    public void SetPositions(ReadOnlySpan<float3> newPoints)
    {
        if (points.Length < newPoints.Length)
            points = new float3[Math.Max(4, newPoints.Length * 2)];
        newPoints.CopyTo(points);
        pointCount = newPoints.Length;
        RefreshBounds();
    }

    public void SetPosition(int index, float3 point)
    {
        points[index] = point;
        RefreshBounds();
    }

    /// <summary>A straight change from one width to the other.</summary>
    public void SetWidth(float start, float end) => (widthCurve, widthMultiplier) = (Curve.Line(start, end), 1f);

    protected internal override void GetReach(out float3 center, out float radius) =>
        (center, radius) = (bounds.center, bounds.extents.length + widthMultiplier);

    protected internal override void Draw(DrawContext context)
    {
        if (pointCount < 2)
            return;
        ribbon.Measure(positions, isClosed, normal ?? -context.forward);
        float repeats = textureLength > 0f ? ribbon.length / textureLength : 1f;
        var quads = context.quads;
        quads.Use(material, valuesOrNone);
        float width = WidthAt(0f);
        uint tint = TintAt(0f);
        int segments = isClosed ? pointCount : pointCount - 1;
        for (int i = 0; i < segments; i++)
        {
            float along = ribbon.AlongAt(i + 1);
            float nextWidth = WidthAt(along);
            uint nextTint = TintAt(along);
            ribbon.AddSegment(quads, texture, i, points[i], points[(i + 1) % pointCount], width, nextWidth, tint, nextTint, repeats);
            (width, tint) = (nextWidth, nextTint);
        }
    }

    float WidthAt(float along) => widthCurve.Evaluate(along) * widthMultiplier;

    uint TintAt(float along) => QuadBatch.Pack(gradient.Evaluate(along) * color, cover);

    void RefreshBounds()
    {
        bounds = pointCount == 0 ? default : new Bounds(points[0], float3.zero);
        for (int i = 1; i < pointCount; i++)
            bounds = bounds.Encapsulate(points[i]);
    }
}
