namespace Hollin;

/// <summary>The look of letters. Sizes are in units.</summary>
public sealed record TextStyle
{
    public FontFamily Family { get; init; } = FontFamily.Text;
    public float Size { get; init; } = 20;

    /// <summary>400 is regular, 700 bold, 900 black.</summary>
    public int Weight { get; init; } = 500;

    public bool IsItalic { get; init; }
    public Color Color { get; init; } = Color.white;

    /// <summary>Width of a dark outline, for texts over a picture.</summary>
    public float Outline { get; init; }

    public Color OutlineColor { get; init; } = Color.black;

    /// <summary>Additional distance between letters.</summary>
    public float Tracking { get; init; }

    /// <summary>Raises the letters by this share of their size, as in "2nd".</summary>
    public float Rise { get; init; }

    /// <summary>Height of a line relative to the font's own.</summary>
    public float LineHeight { get; init; } = 1;
}
