using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The line of a <see cref="Track{T}"/>: scrolls with the items and shows the player's position. Drawn, so this needs no painting.</summary>
public abstract class TrackLine : DrawnPart
{
    protected TrackLine() => (Width, Height) = (Length.Fill, Length.Fill);

    /// <summary>The player's position, in units from the view's left edge.</summary>
    public float Reached { get; private set; }

    /// <summary>The ends of the track, in the same units.</summary>
    public float Start { get; private set; }

    /// <inheritdoc cref="Start"/>
    public float End { get; private set; }

    internal void Follow(float start, float end, float reached) => (Start, End, Reached) = (start, end, reached);
}
