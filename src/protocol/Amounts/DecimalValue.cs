namespace Cindermoor.Interop;

/// <summary>A number as whole units and billionths, both with its sign.</summary>
public sealed partial class DecimalValue
{
    const decimal NanoFactor = 1_000_000_000m;

    public DecimalValue(long units, int nanos)
    {
        Units = units;
        Nanos = nanos;
    }

    public static implicit operator decimal(DecimalValue value)
    {
        ArgumentNullException.ThrowIfNull(value);
        return value.Units + value.Nanos / NanoFactor;
    }

    /// <summary>Digits after the ninth decimal are cut off.</summary>
    public static implicit operator DecimalValue(decimal value)
    {
        long units = decimal.ToInt64(value);
        int nanos = decimal.ToInt32((value - units) * NanoFactor);
        return new DecimalValue(units, nanos);
    }
}
