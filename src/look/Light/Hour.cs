namespace Hollin.Look;

public enum Hour
{
    Day,
    Dusk,
    Night,
    Dawn,
}

/// <summary>The light of an hour: linear, so 1 is plain white and more is bright.</summary>
public record struct HourLight
{
    /// <summary>From the sun or the moon.</summary>
    public float3 sun;

    /// <summary>From above, where the sun does not reach.</summary>
    public float3 sky;

    /// <summary>From below, thrown back by the ground.</summary>
    public float3 bounce;

    /// <summary>Along the edges that turn away from the camera.</summary>
    public float3 rim;

    /// <summary>0 by day, 1 at night; scales lamps and glow.</summary>
    public float night;

    /// <summary>The largest difference between their values.</summary>
    public readonly float DifferenceTo(in HourLight other) =>
        MathF.Max(MathF.Max(Largest(sun - other.sun), Largest(sky - other.sky)), MathF.Max(Largest(bounce - other.bounce), MathF.Abs(night - other.night)));

    public static HourLight Lerp(in HourLight a, in HourLight b, float t) =>
        new()
        {
            sun = math.lerp(a.sun, b.sun, t),
            sky = math.lerp(a.sky, b.sky, t),
            bounce = math.lerp(a.bounce, b.bounce, t),
            rim = math.lerp(a.rim, b.rim, t),
            night = math.lerp(a.night, b.night, t),
        };

    static float Largest(float3 difference) => MathF.Max(MathF.Abs(difference.x), MathF.Max(MathF.Abs(difference.y), MathF.Abs(difference.z)));
}
