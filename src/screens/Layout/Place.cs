namespace Hollin.Screens;

/// <summary>Named points of a rectangle, from (0, 0) at the upper left to (1, 1).</summary>
public static class Place
{
    public static readonly float2 TopLeft = new(0, 0),
        Top = new(0.5f, 0),
        TopRight = new(1, 0);
    public static readonly float2 Left = new(0, 0.5f),
        Center = new(0.5f, 0.5f),
        Right = new(1, 0.5f);
    public static readonly float2 BottomLeft = new(0, 1),
        Bottom = new(0.5f, 1),
        BottomRight = new(1, 1);
}
