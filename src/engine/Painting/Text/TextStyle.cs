namespace Hollin;

/// <summary>How letters look. Sizes are in units.</summary>
public sealed record TextStyle
{
    public FontFamily Family { get; init; } = FontFamily.Text;
    public float Size { get; init; } = 20;

    /// <summary>400 is regular, 700 bold, 900 black.</summary>
    public int Weight { get; init; } = 500;

    public bool IsItalic { get; init; }
    public Color Color { get; init; } = Color.white;

    /// <summary>Width of a dark edge around the letters; for texts over a picture.</summary>
    public float Outline { get; init; }

    public Color OutlineColor { get; init; } = Color.black;

    /// <summary>Added between letters.</summary>
    public float Tracking { get; init; }

    /// <summary>Moves the letters up from the line, as a part of their size; for "2nd" and the like.</summary>
    public float Rise { get; init; }

    /// <summary>Height of a line as a part of the font's own.</summary>
    public float LineHeight { get; init; } = 1;
}
