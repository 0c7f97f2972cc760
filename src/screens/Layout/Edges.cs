namespace Hollin.Screens;

/// <summary>Distances from the four edges of a rectangle.</summary>
public readonly record struct Edges(float Left, float Top, float Right, float Bottom)
{
    public Edges(float sides, float topAndBottom)
        : this(sides, topAndBottom, sides, topAndBottom) { }

    public float2 Size => new(Left + Right, Top + Bottom);
    public float2 TopLeft => new(Left, Top);

    public static implicit operator Edges(float all) => new(all, all, all, all);

    public static Edges operator +(Edges a, Edges b) => new(a.Left + b.Left, a.Top + b.Top, a.Right + b.Right, a.Bottom + b.Bottom);
}
