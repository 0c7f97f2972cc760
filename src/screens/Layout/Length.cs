namespace Hollin.Screens;

public enum LengthKind : byte
{
    Content,
    Units,
    Share,
}

/// <summary>A width or height: a number of units, a share of the available room, or the size of the content.</summary>
public readonly record struct Length(LengthKind Kind, float Value)
{
    /// <summary>The size of the content.</summary>
    public static readonly Length Content = default;

    /// <summary>All of the parent's room. In a row or column, the room that the other children leave.</summary>
    public static readonly Length Fill = Share(1);

    /// <summary>A share of the parent's room, from 0 to 1. In a row or column, the weight among the children that share the remaining room.</summary>
    public static Length Share(float part) => new(LengthKind.Share, part);

    public static implicit operator Length(float units) => new(LengthKind.Units, units);
}
