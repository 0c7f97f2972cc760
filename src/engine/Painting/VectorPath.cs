namespace Hollin;

public enum PathVerb : byte
{
    Move,
    Line,
    Cubic,
    Arc,
    Close,
}

/// <summary>The outline of a shape. Keep it instead of building it again, because the painter caches its own form of it.</summary>
public sealed class VectorPath
{
    readonly List<PathVerb> verbs = [];
    readonly List<float> values = [];

    public IReadOnlyList<PathVerb> Verbs => verbs;

    /// <summary>
    /// The arguments of all commands: a point for move and line, three points for cubic, and for arc a rectangle (x, y, width, height) with start and
    /// sweep angle in degrees.
    /// </summary>
    public IReadOnlyList<float> Values => values;

    /// <summary>For the painter's own form. Reset when the path is extended.</summary>
    public object? Native { get; set; }

    public VectorPath MoveTo(float x, float y) => Add(PathVerb.Move, x, y);

    public VectorPath LineTo(float x, float y) => Add(PathVerb.Line, x, y);

    public VectorPath CurveTo(float x1, float y1, float x2, float y2, float x, float y) => Add(PathVerb.Cubic, x1, y1, x2, y2, x, y);

    /// <summary>Adds a part of the ellipse in this rectangle, connected to the existing path. Angles run clockwise from the right.</summary>
    public VectorPath ArcTo(Rect ellipse, float firstDegrees, float sweepDegrees) =>
        Add(PathVerb.Arc, ellipse.x, ellipse.y, ellipse.width, ellipse.height, firstDegrees, sweepDegrees);

    public VectorPath Close() => Add(PathVerb.Close);

    /// <summary>A regular polygon. Its first corner is at this angle.</summary>
    public static VectorPath Polygon(float2 center, float radius, int corners, float firstDegrees = -90)
    {
        var path = new VectorPath();
        for (int i = 0; i < corners; i++)
        {
            var (sin, cos) = MathF.SinCos((firstDegrees + i * 360f / corners) * MathF.PI / 180f);
            float x = center.x + cos * radius,
                y = center.y + sin * radius;
            _ = i == 0 ? path.MoveTo(x, y) : path.LineTo(x, y);
        }
        return path.Close();
    }

    VectorPath Add(PathVerb verb, params ReadOnlySpan<float> numbers)
    {
        verbs.Add(verb);
        values.AddRange(numbers);
        Native = null;
        return this;
    }
}
