namespace Hollin.Look;

/// <summary>A short play of sprites: <c>content/look/effects/</c>.</summary>
public sealed class EffectAsset : ConfigAsset
{
    /// <summary>Seconds from start to end.</summary>
    public float duration = 0.5f;

    public required EffectLayer[] layers = [];

    /// <summary>Radius of the light that it throws on the ground, fading with it; 0 for none.</summary>
    public float lightRadius;

    public float lightStrength = 1f;

    /// <summary>Left out, the light has the side's colour.</summary>
    public Color? lightColor;
}

/// <summary>Some sprites of one kind within an effect. Pairs give the value at the start and at the end.</summary>
public sealed class EffectLayer
{
    public required SpriteShape sprite;

    /// <summary>How many copies, scattered or in a circle.</summary>
    public int count = 1;

    /// <summary>When it starts and ends, as shares of the whole effect.</summary>
    public float2 span = new(0f, 1f);

    /// <summary>Each copy starts this share of the span after the one before it.</summary>
    public float stagger;

    /// <summary>Lies on the ground.</summary>
    public bool flat;

    /// <summary>Centre, from where the effect is played.</summary>
    public float3 at;

    /// <summary>How far from the centre the copies are.</summary>
    public float2 distance;

    /// <summary>Copies fill the whole disc, not just its edge.</summary>
    public bool scattered;

    /// <summary>How far they rise by the end.</summary>
    public float rise;

    public float2 size = float2.one;

    /// <summary>Height beside the width.</summary>
    public float tallness = 1f;

    /// <summary>Left out, it has the side's colour.</summary>
    public Color? color;

    /// <summary>At the start and the end of the span.</summary>
    public float2 alpha = new(1f, 0f);

    /// <summary>0 adds light, 1 covers what is behind.</summary>
    public float cover;

    /// <summary>Degrees.</summary>
    public float turn;

    /// <summary>Turned so that it points away from the centre.</summary>
    public bool pointsOutward;
}
