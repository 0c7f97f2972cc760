namespace Hollin.Screens;

/// <summary>The mouse or a finger, as parts see it. Positions are units of the window.</summary>
public sealed class Pointer
{
    /// <summary>The mouse; fingers have numbers from 0.</summary>
    public const int Mouse = -1;

    public int Id { get; internal init; }

    /// <summary>0 is the left one, or the finger.</summary>
    public int Button { get; internal init; }

    public float2 Position { get; internal set; }

    /// <summary>Where it went down.</summary>
    public float2 Start { get; internal init; }

    /// <summary>Since the frame before.</summary>
    public float2 Delta { get; internal set; }

    /// <summary>Units a second, for what goes on after it is let go.</summary>
    public float2 Velocity { get; internal set; }

    /// <summary>The drag has ended without a release: the part has gone, or may no longer be used.</summary>
    public bool IsCancelled { get; internal set; }

    internal Part? Target;
    internal bool IsDragging;

    /// <summary>The same place as the part sees it, from its upper left corner.</summary>
    public float2 PositionIn(Part part) => part.FromScreen(Position);
}
