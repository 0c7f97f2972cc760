using System.Globalization;
using System.Numerics;

namespace Cindermoor.Interop;

/// <summary>
/// An exact decimal number, <see cref="Mantissa"/> times ten to the power of <see cref="Exponent"/>. It is kept
/// normalized: the exponent is never positive, and a mantissa with decimals doesn't end in a zero.
/// </summary>
public readonly struct BigDecimal : IEquatable<BigDecimal>, IComparable<BigDecimal>
{
    /// <summary>Significant digits that a division keeps.</summary>
    public const int Precision = 50;

    public BigInteger Mantissa { get; }
    public int Exponent { get; }

    public BigDecimal(BigInteger mantissa, int exponent)
    {
        if (exponent > 0)
        {
            mantissa *= BigInteger.Pow(10, exponent);
            exponent = 0;
        }
        if (mantissa.IsZero)
            exponent = 0;
        while (exponent < 0)
        {
            var shorter = BigInteger.DivRem(mantissa, 10, out var digit);
            if (!digit.IsZero)
                break;
            mantissa = shorter;
            exponent++;
        }
        Mantissa = mantissa;
        Exponent = exponent;
    }

    public BigDecimal(BigInteger value)
        : this(value, 0) { }

    public BigDecimal(decimal value)
        : this(DigitsOf(value), -value.Scale) { }

    public static implicit operator BigDecimal(BigInteger value) => new(value);

    public static implicit operator BigDecimal(decimal value) => new(value);

    /// <summary>Digits beyond the 28 or 29 that a decimal holds are rounded.</summary>
    public static explicit operator decimal(BigDecimal value) => decimal.Parse(value.ToString(), NumberStyles.Number, CultureInfo.InvariantCulture);

    public static BigDecimal operator *(BigDecimal a, BigDecimal b) => new(a.Mantissa * b.Mantissa, a.Exponent + b.Exponent);

    public static BigDecimal operator /(BigDecimal a, BigDecimal b)
    {
        int shift = Math.Max(0, Precision - (a.Mantissa.NumberOfDigits() - b.Mantissa.NumberOfDigits()));
        return new BigDecimal(a.Mantissa * BigInteger.Pow(10, shift) / b.Mantissa, a.Exponent - b.Exponent - shift);
    }

    public static BigDecimal operator -(BigDecimal value) => new(-value.Mantissa, value.Exponent);

    public static bool operator ==(BigDecimal a, BigDecimal b) => a.Equals(b);

    public static bool operator !=(BigDecimal a, BigDecimal b) => !a.Equals(b);

    public static bool operator <(BigDecimal a, BigDecimal b) => a.CompareTo(b) < 0;

    public static bool operator >(BigDecimal a, BigDecimal b) => a.CompareTo(b) > 0;

    public static bool operator <=(BigDecimal a, BigDecimal b) => a.CompareTo(b) <= 0;

    public static bool operator >=(BigDecimal a, BigDecimal b) => a.CompareTo(b) >= 0;

    /// <summary>Cuts the decimals off, towards zero: -1.5 gives -1.</summary>
    public BigDecimal Floor()
    {
        int wholeDigits = Mantissa.NumberOfDigits() + Exponent;
        return wholeDigits <= 0 ? default : new BigDecimal(Mantissa / BigInteger.Pow(10, -Exponent));
    }

    public bool Equals(BigDecimal other) => Exponent == other.Exponent && Mantissa == other.Mantissa;

    public override bool Equals(object? obj) => obj is BigDecimal other && Equals(other);

    public override int GetHashCode() => HashCode.Combine(Mantissa, Exponent);

    public int CompareTo(BigDecimal other)
    {
        int exponent = Math.Min(Exponent, other.Exponent);
        return (Mantissa * BigInteger.Pow(10, Exponent - exponent)).CompareTo(other.Mantissa * BigInteger.Pow(10, other.Exponent - exponent));
    }

    public override string ToString()
    {
        string digits = BigInteger.Abs(Mantissa).ToStringInvariant();
        if (Exponent < 0)
        {
            digits = digits.PadLeft(1 - Exponent, '0');
            digits = digits.Insert(digits.Length + Exponent, ".");
        }
        return Mantissa.Sign < 0 ? "-" + digits : digits;
    }

    static BigInteger DigitsOf(decimal value)
    {
        Span<int> parts = stackalloc int[4];
        decimal.GetBits(value, parts);
        var magnitude = ((BigInteger)(uint)parts[2] << 64) + ((BigInteger)(uint)parts[1] << 32) + (uint)parts[0];
        return decimal.IsNegative(value) ? -magnitude : magnitude;
    }
}
