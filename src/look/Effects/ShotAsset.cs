namespace Hollin.Look;

/// <summary>
/// How a shot or blow looks, from wind-up to hit: <c>content/look/shots/</c>. Views play its parts: <see cref="windUp"/> and <see cref="launch"/> on
/// the attacker, turned towards the target, then <see cref="BattlePicture.Show(ShotAsset, float3, float3, float, int, bool, ShotBow)"/>, and <see
/// cref="impact"/> on the figure hit.
/// </summary>
public sealed class ShotAsset : ConfigAsset
{
    /// <summary>Announces a heavy attack for as long as the wind-up lasts.</summary>
    public EffectAsset? windUp;

    public EffectAsset? launch;

    /// <summary>Effect that repeats at the shot's head during its flight.</summary>
    public EffectAsset? flight;

    public EffectAsset? impact;

    /// <summary>Effect played where the shot hits the ground.</summary>
    public EffectAsset? leaves;

    /// <summary>Units a second; 0 for blows, which arrive at once. Ignored if the rules move the shot.</summary>
    public float speed;

    /// <summary>Length of the streak behind it, in units.</summary>
    public float tail;

    /// <summary>Width of the streak.</summary>
    public float width = 1f;

    /// <summary>Width of the pale dot at its tip.</summary>
    public float head;

    /// <summary>Colour of the streak; the side's colour if it is left out.</summary>
    public Color? color;

    /// <summary>Height at half way, as a fraction of the distance.</summary>
    public float bow;

    /// <summary>Turns <see cref="flight"/> in the shot's direction; otherwise it stays upright.</summary>
    public bool hasFront;

    /// <summary>Radius of the dashed ring where it will come down; 0 for none.</summary>
    public float markRadius;

    internal bool flies => speed > 0f;

    /// <param name="flight">Replaces the usual curve.</param>
    internal float3 At(float3 from, float3 to, float progress, in ShotBow flight) =>
        math.lerp(from, to, progress)
        + new float3(0, flight.curve is { } curve ? flight.height * curve.Evaluate(progress) : 4f * progress * (1f - progress) * bow * (to - from).length, 0);
}

/// <summary>A trajectory that the rules define: the shot's height in units at each fraction of the distance.</summary>
/// <param name="ahead">The shot's front points to its position after this further fraction of the distance.</param>
public readonly record struct ShotBow(Curve? curve, float height, float ahead);
