using Hollin.Modelling;

namespace Hollin.Look;

/// <summary>A thing that grows or lies about on one kind of ground.</summary>
public sealed class Scattering
{
    public required ModelAsset? model;

    public GroundKind on;

    /// <summary>How much of that ground must be around the thing: 0.5 keeps it inside the ground's border.</summary>
    public float ground = 0.4f;

    /// <summary>The share of places, about two units apart, that get such a thing. Entries for one kind of ground add up to 1 at most.</summary>
    public float share = 0.1f;

    /// <summary>Smallest and largest scale.</summary>
    public float2 size = float2.one;
}
