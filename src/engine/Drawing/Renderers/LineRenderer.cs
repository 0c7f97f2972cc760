namespace Hollin;

/// <summary>Draws a line through points in world space, independent of the object's position.</summary>
public sealed class LineRenderer : Renderer
{
    readonly Ribbon ribbon = new();
    float3[] points = [];
    Bounds bounds;

    public int pointCount { get; private set; }

    /// <summary>Connects the last point to the first.</summary>
    public bool isClosed { get; set; }

    /// <summary>The width in units along the line, from 0 to 1. Multiplied by <see cref="widthMultiplier"/>.</summary>
    public Curve widthCurve { get; set; } = Curve.Constant(1f);

    public float widthMultiplier { get; set; } = 1f;

    /// <summary>The colour along the line, from 0 to 1. Multiplied by the renderer's colour.</summary>
    public Gradient gradient { get; set; } = new();

    /// <summary>1 covers the background, 0 only adds light to it.</summary>
    public float cover { get; set; } = 1f;

    /// <summary>The direction that the flat side faces; null for the camera.</summary>
    public float3? normal { get; set; }

    /// <summary>Drawn along the line, with its left edge at the start.</summary>
    public Texture? texture { get; set; }

    /// <summary>Length in units after which the texture repeats; 0 stretches it over the whole line.</summary>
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

    /// <summary>The width changes evenly from one value to the other.</summary>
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
