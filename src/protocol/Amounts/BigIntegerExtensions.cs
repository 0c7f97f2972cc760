using System.Globalization;
using System.Numerics;

namespace Cindermoor.Interop;

public static class BigIntegerExtensions
{
    /// <summary>Decimal digits of the magnitude; zero has one.</summary>
    public static int NumberOfDigits(this BigInteger value)
    {
        value = BigInteger.Abs(value);
        if (value < 10)
            return 1;
        // The logarithm may be off by one near a power of ten.
        int digits = (int)BigInteger.Log10(value);
        return value < BigInteger.Pow(10, digits) ? digits
            : value < BigInteger.Pow(10, digits + 1) ? digits + 1
            : digits + 2;
    }

    public static BigInteger ParseInvariant(string value) => BigInteger.Parse(value, NumberStyles.Integer, CultureInfo.InvariantCulture);

    public static string ToStringInvariant(this BigInteger value) => value.ToString("D", CultureInfo.InvariantCulture);
}
