namespace Hollin.Screens;

public enum LengthKind : byte
{
    Content,
    Units,
    Share,
}

/// <summary>A width or a height: a number of units, a share of the room, or what the content needs.</summary>
public readonly record struct Length(LengthKind Kind, float Value)
{
    /// <summary>As large as the content needs.</summary>
    public static readonly Length Content = default;

    /// <summary>All of the parent's room, or in a row and a column what the others leave.</summary>
    public static readonly Length Fill = Share(1);

    /// <summary>A part of the parent's room from 0 to 1; in a row and a column a weight among those that share the rest.</summary>
    public static Length Share(float part) => new(LengthKind.Share, part);

    public static implicit operator Length(float units) => new(LengthKind.Units, units);
}
