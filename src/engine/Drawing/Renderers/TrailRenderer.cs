namespace Hollin;

/// <summary>Draws a trail behind the object that fades over time.</summary>
public sealed class TrailRenderer : Renderer
{
    readonly record struct Mark(float3 position, double time);

    readonly Ribbon ribbon = new();
    Mark[] marks = new Mark[16];
    float3[] points = new float3[16];
    int first,
        count;
    double now;

    /// <summary>Lifetime of the trail's points in seconds.</summary>
    public float seconds { get; set; } = 1f;

    /// <summary>Distance in units between two points of the trail.</summary>
    public float spacing { get; set; } = 0.1f;

    /// <summary>False lets the trail end.</summary>
    public bool isEmitting { get; set; } = true;

    /// <summary>Width in units, from the object (0) to the end (1).</summary>
    public Curve widthCurve { get; set; } = Curve.Line(1f, 0f);

    public float widthMultiplier { get; set; } = 1f;

    /// <summary>Colour from the object (0) to the end (1), multiplied by the renderer's colour.</summary>
    public Gradient gradient { get; set; } = new(Color.white, Color.white.WithAlpha(0f));

    /// <inheritdoc cref="LineRenderer.cover"/>
    public float cover { get; set; } = 1f;

    /// <inheritdoc cref="LineRenderer.normal"/>
    public float3? normal { get; set; }

    public Texture? texture { get; set; }

    public int pointCount => count;

    /// <summary>Removes the trail. Call it when the object has jumped to another position.</summary>
    public void Clear() => count = 0;

    protected internal override void OnEnabled()
    {
        Clear();
        base.OnEnabled();
    }

    protected internal override void OnLateUpdate(float delta)
    {
        now += delta;
        while (count > 0 && now - marks[first].time > seconds)
            RemoveOldest();
        var position = prop.position;
        if (isEmitting && (count == 0 || math.distance(Newest(0).position, position) >= spacing))
            AddMark(position);
    }

    protected internal override void GetReach(out float3 center, out float radius)
    {
        center = prop.position;
        radius = 0f;
        for (int i = 0; i < count; i++)
            radius = math.max(radius, math.distance(center, Newest(i).position));
        radius += widthMultiplier;
    }

    protected internal override void Draw(DrawContext context)
    {
        if (count == 0)
            return;
        if (points.Length < count + 1)
            points = new float3[marks.Length + 1];
        points[0] = prop.position;
        for (int i = 0; i < count; i++)
            points[i + 1] = Newest(i).position;
        ribbon.Measure(points.AsSpan(0, count + 1), false, normal ?? -context.forward);
        var quads = context.quads;
        quads.Use(material, valuesOrNone);
        var (width, tint) = GetStyleAt(0f);
        for (int i = 0; i < count; i++)
        {
            // Width and colour depend on the age of the points, so the trail also fades while the object doesn't move.
            var (nextWidth, nextTint) = GetStyleAt((float)(now - Newest(i).time) / seconds);
            ribbon.AddSegment(quads, texture, i, points[i], points[i + 1], width, nextWidth, tint, nextTint, 1f);
            (width, tint) = (nextWidth, nextTint);
        }
    }

    (float width, uint tint) GetStyleAt(float age) => (widthCurve.Evaluate(age) * widthMultiplier, QuadBatch.Pack(gradient.Evaluate(age) * color, cover));

    Mark Newest(int back) => marks[(first + count - 1 - back) % marks.Length];

    void AddMark(float3 position)
    {
        if (count == marks.Length)
        {
            var larger = new Mark[count * 2];
            for (int i = 0; i < count; i++)
                larger[i] = marks[(first + i) % count];
            (marks, first) = (larger, 0);
        }
        marks[(first + count++) % marks.Length] = new Mark(position, now);
    }

    void RemoveOldest()
    {
        first = (first + 1) % marks.Length;
        count--;
    }
}
