namespace Hollin.Screens;

/// <summary>Moves, scales and rotates points of the plane.</summary>
readonly record struct Transform2(float2 X, float2 Y, float2 Origin)
{
    public static readonly Transform2 Identity = new(new float2(1, 0), new float2(0, 1), float2.zero);

    public static Transform2 Scaling(float by) => new(new float2(by, 0), new float2(0, by), float2.zero);

    public float2 Apply(float2 p) => X * p.x + Y * p.y + Origin;

    public float2 Undo(float2 p)
    {
        float area = X.x * Y.y - X.y * Y.x;
        if (area == 0)
            return new float2(float.NaN, float.NaN);
        var d = p - Origin;
        return new float2((d.x * Y.y - d.y * Y.x) / area, (d.y * X.x - d.x * X.y) / area);
    }

    /// <summary>The bounding box of the transformed rectangle.</summary>
    public Rect Apply(Rect r)
    {
        float2 a = Apply(r.position),
            b = Apply(new float2(r.xMax, r.y)),
            c = Apply(new float2(r.x, r.yMax)),
            d = Apply(new float2(r.xMax, r.yMax));
        return Around(a, b, c, d);
    }

    /// <summary>The bounding box of the rectangle after the inverse transform.</summary>
    public Rect Undo(Rect r)
    {
        float2 a = Undo(r.position),
            b = Undo(new float2(r.xMax, r.y)),
            c = Undo(new float2(r.x, r.yMax)),
            d = Undo(new float2(r.xMax, r.yMax));
        return Around(a, b, c, d);
    }

    /// <summary>Applies the inner transform first, then this one.</summary>
    public Transform2 Of(in Transform2 inner) => new(X * inner.X.x + Y * inner.X.y, X * inner.Y.x + Y * inner.Y.y, Apply(inner.Origin));

    /// <summary>Converts from a part's units to its parent's.</summary>
    public static Transform2 Of(Part part)
    {
        var corner = part.Bounds.position + part.FullShift;
        float scale = part.FullScale;
        if (scale == 1f && part.Rotation == 0f)
            return new Transform2(new float2(1, 0), new float2(0, 1), corner);
        var (sin, cos) = MathF.SinCos(part.Rotation * MathF.PI / 180f);
        var x = new float2(cos, sin) * scale;
        var y = new float2(-sin, cos) * scale;
        var middle = part.Size * part.TurnPoint;
        return new Transform2(x, y, corner + middle - x * middle.x - y * middle.y);
    }

    static Rect Around(float2 a, float2 b, float2 c, float2 d) =>
        Rect.FromEdges(
            MathF.Min(MathF.Min(a.x, b.x), MathF.Min(c.x, d.x)),
            MathF.Min(MathF.Min(a.y, b.y), MathF.Min(c.y, d.y)),
            MathF.Max(MathF.Max(a.x, b.x), MathF.Max(c.x, d.x)),
            MathF.Max(MathF.Max(a.y, b.y), MathF.Max(c.y, d.y))
        );
}
