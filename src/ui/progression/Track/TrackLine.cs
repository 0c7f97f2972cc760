using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The ground of a <see cref="Track{T}"/>: moves with its items and shows how far the player has come. Drawn, so that neither costs
/// painting.</summary>
public abstract class TrackLine : DrawnPart
{
    protected TrackLine() => (Width, Height) = (Length.Fill, Length.Fill);

    /// <summary>Where the player stands, in units from the view's left edge.</summary>
    public float Reached { get; private set; }

    /// <summary>Where the track begins and ends, in the same units.</summary>
    public float Start { get; private set; }

    /// <inheritdoc cref="Start"/>
    public float End { get; private set; }

    internal void Follow(float start, float end, float reached) => (Start, End, Reached) = (start, end, reached);
}
