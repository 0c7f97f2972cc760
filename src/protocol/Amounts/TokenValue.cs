using System.Globalization;
using System.Numerics;
using Google.Protobuf;

namespace Cindermoor.Interop;

/// <summary>An amount of the game's token in indivisible base units, of which <see cref="ETHER"/> make one token.</summary>
public readonly struct TokenValue : IEquatable<TokenValue>, IComparable<TokenValue>, IComparable
{
    public const ulong ETHER = 1_000_000_000_000_000_000;

    const bool SERIALIZATION_UNSIGNED = false;
    const bool SERIALIZATION_BIG_ENDIAN = true;

    static readonly BigInteger _etherBigInt = ETHER;
    static readonly BigInteger _zero = BigInteger.Zero;

    readonly BigInteger _value;

    public TokenValue(BigInteger value) => _value = value;

    public TokenValue(ReadOnlySpan<byte> bytes) => _value = new BigInteger(bytes, SERIALIZATION_UNSIGNED, SERIALIZATION_BIG_ENDIAN);

    public TokenValue(byte[]? bytes)
        : this(bytes.AsSpan()) { }

    public TokenValue(TokenValueSerialized serialized)
        : this((serialized ?? throw new ArgumentNullException(nameof(serialized))).Value.Span) { }

    public static TokenValue Zero => new(_zero);

    public static TokenValue Deserialize(TokenValueSerialized serialized) => new(serialized);

    /// <summary>Zero is one byte too, so that the field is always written.</summary>
    public TokenValueSerialized Serialize() => new() { Value = UnsafeByteOperations.UnsafeWrap(ToByteArray()) };

    public byte[] ToByteArray() => _value.ToByteArray(SERIALIZATION_UNSIGNED, SERIALIZATION_BIG_ENDIAN);

    public static TokenValue Parse(string text) => new(BigIntegerExtensions.ParseInvariant(text));

    public static bool TryParse(string? text, out TokenValue value)
    {
        bool parsed = BigInteger.TryParse(text, NumberStyles.Integer, CultureInfo.CurrentCulture, out var number);
        value = new TokenValue(number);
        return parsed;
    }

    /// <summary>The number of tokens.</summary>
    public BigDecimal ToEther() => new(_value, -GetEthUnitValueLength(_etherBigInt));

    /// <summary>Fractions of a base unit are cut off.</summary>
    public static TokenValue FromEther(BigDecimal tokens) => new((tokens * _etherBigInt).Floor().Mantissa);

    public static int GetEthUnitValueLength(BigInteger unitValue) => unitValue.ToStringInvariant().Length - 1;

    public static TokenValue operator +(TokenValue a, TokenValue b) => new(a._value + b._value);

    public static TokenValue operator -(TokenValue a, TokenValue b) => new(a._value - b._value);

    public static TokenValue operator -(TokenValue a) => new(-a._value);

    public static TokenValue operator ++(TokenValue a) => new(a._value + 1);

    public static TokenValue operator --(TokenValue a) => new(a._value - 1);

    public static TokenValue operator *(TokenValue a, int factor) => new(a._value * factor);

    public static TokenValue operator *(TokenValue a, long factor) => new(a._value * factor);

    public static TokenValue operator *(TokenValue a, ulong factor) => new(a._value * factor);

    public static TokenValue operator /(TokenValue a, int divisor) => new(a._value / divisor);

    public static TokenValue operator /(TokenValue a, uint divisor) => new(a._value / divisor);

    public static TokenValue operator /(TokenValue a, long divisor) => new(a._value / divisor);

    public static TokenValue operator /(TokenValue a, ulong divisor) => new(a._value / divisor);

    public static BigDecimal operator /(TokenValue a, TokenValue b) => new BigDecimal(a._value) / new BigDecimal(b._value);

    public TokenValue DivRem(int divisor, out TokenValue remainder)
    {
        var quotient = BigInteger.DivRem(_value, divisor, out var rest);
        remainder = new TokenValue(rest);
        return new TokenValue(quotient);
    }

    public TokenValue MultiplyWithFloor(BigDecimal factor) => new((new BigDecimal(_value) * factor).Floor().Mantissa);

    public TokenValue MultiplyWithFloor(decimal factor) => MultiplyWithFloor(new BigDecimal(factor));

    public TokenValue MultiplyWithFloor(double factor) => MultiplyWithFloor((decimal)factor);

    public static bool operator ==(TokenValue a, TokenValue b) => a._value == b._value;

    public static bool operator !=(TokenValue a, TokenValue b) => a._value != b._value;

    public static bool operator <(TokenValue a, TokenValue b) => a._value < b._value;

    public static bool operator >(TokenValue a, TokenValue b) => a._value > b._value;

    public static bool operator <=(TokenValue a, TokenValue b) => a._value <= b._value;

    public static bool operator >=(TokenValue a, TokenValue b) => a._value >= b._value;

    public static bool operator ==(TokenValue a, int b) => a._value == b;

    public static bool operator !=(TokenValue a, int b) => a._value != b;

    public static bool operator <(TokenValue a, int b) => a._value < b;

    public static bool operator >(TokenValue a, int b) => a._value > b;

    public static bool operator <=(TokenValue a, int b) => a._value <= b;

    public static bool operator >=(TokenValue a, int b) => a._value >= b;

    public override bool Equals(object? obj) => obj is TokenValue other && Equals(other);

    public override int GetHashCode() => _value.GetHashCode();

    public override string ToString() => _value.ToStringInvariant();

    public bool Equals(TokenValue other) => _value.Equals(other._value);

    public int CompareTo(TokenValue other) => _value.CompareTo(other._value);

    public int CompareTo(object? obj) => obj is TokenValue other ? CompareTo(other) : throw new ArgumentException(null);
}
