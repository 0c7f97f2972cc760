using Hollin.Modelling;

namespace Hollin.Look;

/// <summary>A thing that grows or lies about on one kind of ground.</summary>
public sealed class Scattering
{
    public required ModelAsset? model;

    public GroundKind on;

    /// <summary>How much of that ground must be around: 0.5 keeps to the inside of its border.</summary>
    public float ground = 0.4f;

    /// <summary>Of all places, about two units apart, the share that gets one. Entries for one kind add up to 1 at most.</summary>
    public float share = 0.1f;

    /// <summary>Smallest and largest scale.</summary>
    public float2 size = float2.one;
}
