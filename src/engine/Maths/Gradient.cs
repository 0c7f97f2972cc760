namespace Hollin;

/// <summary>A colour of a <see cref="Gradient"/>.</summary>
public record struct GradientKey(float time, Color color);

/// <summary>Colours from 0 to 1 with linear transitions between the keys. Evaluating it allocates nothing.</summary>
public sealed class Gradient
{
    /// <summary>Ordered by time. At least one.</summary>
    public GradientKey[] keys = [new(0f, Color.white)];

    public Gradient() { }

    public Gradient(params GradientKey[] keys) => this.keys = keys;

    /// <summary>Distributes the colours evenly from 0 to 1.</summary>
    public Gradient(params Color[] colors) => keys = [.. colors.Select((c, i) => new GradientKey(colors.Length == 1 ? 0f : i / (colors.Length - 1f), c))];

    public Color Evaluate(float time)
    {
        int next = 0;
        while (next < keys.Length && keys[next].time <= time)
            next++;
        if (next == 0)
            return keys[0].color;
        if (next == keys.Length)
            return keys[^1].color;
        var (a, b) = (keys[next - 1], keys[next]);
        return Color.Lerp(a.color, b.color, (time - a.time) / (b.time - a.time));
    }
}
