using System.Globalization;

namespace Hollin.Screens;

/// <summary>A number that counts up or down to its new value.</summary>
public sealed class NumberLabel(TextStyle? style = null) : Label("0", style ?? Theme.Value), IEachFrame
{
    double from,
        shown;
    float elapsed = float.MaxValue;

    /// <summary>A number format of .NET; "N0" writes 12,480.</summary>
    public string Format { get; init; } = "N0";

    /// <summary>Formats the number instead of <see cref="Format"/>.</summary>
    public Func<double, string>? Formatter { get; init; }

    /// <summary>Duration of the animation; 0 shows the new value at once.</summary>
    public float Seconds { get; init; } = 0.5f;

    /// <summary>The value that is shown at the end of the animation.</summary>
    public double Value { get; private set; }

    public void Set(double value, bool immediately = false)
    {
        (from, Value) = (shown, value);
        elapsed = immediately || State != PartState.Shown ? float.MaxValue : 0;
        if (elapsed > 0)
            Write(value);
    }

    public void OnFrame(float seconds)
    {
        if (shown == Value)
            return;
        elapsed += seconds;
        Write(elapsed >= Seconds ? Value : from + (Value - from) * Easing.Evaluate(Ease.OutCubic, elapsed / Seconds));
    }

    void Write(double value)
    {
        shown = value;
        Text = Formatter?.Invoke(value) ?? value.ToString(Format, CultureInfo.InvariantCulture);
    }
}
