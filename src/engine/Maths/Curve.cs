namespace Hollin;

/// <summary>A point of a <see cref="Curve"/>.</summary>
public record struct CurveKey(float time, float value);

/// <summary>
/// A value over time, for drawing. Before the first key and after the last one it is constant. Compared by reference. Evaluating it allocates nothing.
/// </summary>
public sealed class Curve
{
    /// <summary>Ordered by time. At least one.</summary>
    public CurveKey[] keys = [new(0f, 1f)];

    /// <summary>Rounds the corners without leaving the range between two keys. False gives straight lines.</summary>
    public bool isSmooth;

    public Curve() { }

    public Curve(params CurveKey[] keys) => this.keys = keys;

    public static Curve Constant(float value) => new(new CurveKey(0f, value));

    public static Curve Line(float from, float to) => new(new CurveKey(0f, from), new CurveKey(1f, to));

    public float Evaluate(float time)
    {
        int next = 0;
        while (next < keys.Length && keys[next].time <= time)
            next++;
        if (next == 0)
            return keys[0].value;
        if (next == keys.Length)
            return keys[^1].value;
        var (a, b) = (keys[next - 1], keys[next]);
        float span = b.time - a.time,
            t = (time - a.time) / span;
        if (!isSmooth)
            return math.lerp(a.value, b.value, t);
        float from = Slope(next - 1) * span,
            to = Slope(next) * span;
        float t2 = t * t,
            t3 = t2 * t;
        return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * from + (3 * t2 - 2 * t3) * b.value + (t3 - t2) * to;
    }

    // The harmonic mean of both neighbouring slopes, and 0 at the ends and extremes, so that the curve doesn't overshoot.
    float Slope(int key)
    {
        if (key == 0 || key == keys.Length - 1)
            return 0f;
        float before = (keys[key].value - keys[key - 1].value) / (keys[key].time - keys[key - 1].time);
        float after = (keys[key + 1].value - keys[key].value) / (keys[key + 1].time - keys[key].time);
        return before * after <= 0f ? 0f : 2f * before * after / (before + after);
    }
}
