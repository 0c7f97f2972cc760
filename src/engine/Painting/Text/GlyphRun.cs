namespace Hollin;

/// <summary>A shaped piece of text: where each of its letters stands.</summary>
public sealed class GlyphRun
{
    public required TextStyle Style { get; init; }
    public required float Width { get; init; }

    /// <summary>One more than characters: the x of the gap before each of them, from the run's left end. Falls from right to left.</summary>
    public required float[] Gaps { get; init; }

    /// <summary>The painter's own form of the glyphs.</summary>
    public object? Native { get; init; }

    /// <summary>An icon in the text, in place of glyphs.</summary>
    public string? Icon { get; init; }
}
