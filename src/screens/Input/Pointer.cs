namespace Hollin.Screens;

/// <summary>The mouse or a finger. Positions are in units of the window.</summary>
public sealed class Pointer
{
    /// <summary>The id of the mouse. Fingers are numbered from 0.</summary>
    public const int Mouse = -1;

    public int Id { get; internal init; }

    /// <summary>0 for the left button or a finger.</summary>
    public int Button { get; internal init; }

    public float2 Position { get; internal set; }

    /// <summary>Where the button or finger went down.</summary>
    public float2 Start { get; internal init; }

    /// <summary>Movement since the previous frame.</summary>
    public float2 Delta { get; internal set; }

    /// <summary>In units per second, for content that moves on after a release.</summary>
    public float2 Velocity { get; internal set; }

    /// <summary>The press was ignored, or the drag has ended without a release, because the part is gone or can't be used any more.</summary>
    public bool IsCancelled { get; internal set; }

    internal Part? Target;
    internal bool IsDragging;

    /// <summary>The position relative to the part's upper left corner.</summary>
    public float2 PositionIn(Part part) => part.FromScreen(Position);
}
