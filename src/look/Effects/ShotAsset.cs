namespace Hollin.Look;

/// <summary>
/// How a shot or blow looks, from the arm that is drawn back to the hit: <c>content/look/shots/</c>. Whoever knows the
/// rules plays the parts at their time: <see cref="windUp"/> and <see cref="launch"/> on the attacker, turned towards
/// the target, <see cref="impact"/> on whom it hits, and in between <see cref="BattlePicture.Show(ShotAsset, float3, float3, float, int, bool, ShotBow)"/>.
/// </summary>
public sealed class ShotAsset : ConfigAsset
{
    /// <summary>Says that something heavy is coming; it lasts as long as the wind-up.</summary>
    public EffectAsset? windUp;

    public EffectAsset? launch;

    /// <summary>Around its head, again and again.</summary>
    public EffectAsset? flight;

    public EffectAsset? impact;

    /// <summary>On the ground where it came down.</summary>
    public EffectAsset? leaves;

    /// <summary>Units a second; 0 for blows, which arrive at once. Where rules move the shot, theirs counts.</summary>
    public float speed;

    /// <summary>Length of the streak behind it, in units.</summary>
    public float tail;

    /// <summary>Of the streak.</summary>
    public float width = 1f;

    /// <summary>Width of the pale dot at its tip.</summary>
    public float head;

    /// <summary>Left out, the streak has the side's colour.</summary>
    public Color? color;

    /// <summary>How high it flies half way, as a share of the way.</summary>
    public float bow;

    /// <summary><see cref="flight"/> is turned to where it flies; otherwise it stays upright.</summary>
    public bool hasFront;

    /// <summary>Radius of the dashed ring where it will come down; 0 for none.</summary>
    public float markRadius;

    internal bool flies => speed > 0f;

    /// <param name="flight">In place of the usual bow.</param>
    internal float3 At(float3 from, float3 to, float progress, in ShotBow flight) =>
        math.lerp(from, to, progress)
        + new float3(0, flight.curve is { } curve ? flight.height * curve.Evaluate(progress) : 4f * progress * (1f - progress) * bow * (to - from).length, 0);
}

/// <summary>How one shot flies whose rules say more than its look: its height in units, by the share of the way that lies behind it.</summary>
/// <param name="ahead">Share of the way ahead to which its front points.</param>
public readonly record struct ShotBow(Curve? curve, float height, float ahead);
