namespace Hollin;

/// <summary>
/// Easing functions with bit-identical results on every machine. The simulation uses them, for example for damage that decreases with distance.
/// </summary>
public static class Easing
{
    /// <summary>The value at time <paramref name="t"/> of <paramref name="duration"/>, between start and start + change.</summary>
    public static float Evaluate(Ease ease, float t, float start, float change, float duration) =>
        start + change * Evaluate(ease, duration <= 0f ? 1f : t / duration);

    /// <summary>The progress at a time from 0 to 1.</summary>
    public static float Evaluate(Ease ease, float t)
    {
        if (t <= 0f)
            return 0f;
        if (t >= 1f)
            return 1f;
        if (ease == Ease.Linear)
            return t;
        var (curve, direction) = Split(ease);
        return direction switch
        {
            Direction.In => In(curve, t),
            Direction.Out => Out(curve, t),
            Direction.InOut => t < 0.5f ? In(curve, t * 2f) * 0.5f : 0.5f + Out(curve, t * 2f - 1f) * 0.5f,
            _ => t < 0.5f ? Out(curve, t * 2f) * 0.5f : 0.5f + In(curve, t * 2f - 1f) * 0.5f,
        };
    }

    enum Direction
    {
        In,
        Out,
        InOut,
        OutIn,
    }

    enum Curve
    {
        Quad,
        Cubic,
        Quart,
        Quint,
        Sine,
        Expo,
        Circ,
        Elastic,
        Back,
        Bounce,
    }

    static (Curve, Direction) Split(Ease ease) =>
        ease >= Ease.OutInQuad ? ((Curve)(ease - Ease.OutInQuad), Direction.OutIn) : ((Curve)((ease - Ease.InQuad) / 3), (Direction)((ease - Ease.InQuad) % 3));

    static float Out(Curve curve, float t) => 1f - In(curve, 1f - t);

    static float In(Curve curve, float t) =>
        curve switch
        {
            Curve.Quad => t * t,
            Curve.Cubic => t * t * t,
            Curve.Quart => t * t * t * t,
            Curve.Quint => t * t * t * t * t,
            Curve.Sine => 1f - math.cos(t * math.PI * 0.5f),
            Curve.Expo => t <= 0f ? 0f : math.pow(2f, 10f * (t - 1f)),
            Curve.Circ => 1f - math.sqrt(1f - t * t),
            Curve.Elastic => t is <= 0f or >= 1f ? t : -math.pow(2f, 10f * (t - 1f)) * math.sin((t - 1.075f) * math.PI * 2f / 0.3f),
            Curve.Back => t * t * (2.70158f * t - 1.70158f),
            _ => 1f - Bounce(1f - t),
        };

    static float Bounce(float t)
    {
        if (t < 1f / 2.75f)
            return 7.5625f * t * t;
        if (t < 2f / 2.75f)
            return 7.5625f * (t - 1.5f / 2.75f) * (t - 1.5f / 2.75f) + 0.75f;
        if (t < 2.5f / 2.75f)
            return 7.5625f * (t - 2.25f / 2.75f) * (t - 2.25f / 2.75f) + 0.9375f;
        return 7.5625f * (t - 2.625f / 2.75f) * (t - 2.625f / 2.75f) + 0.984375f;
    }
}
