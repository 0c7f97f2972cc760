using System.Globalization;
using System.Numerics;
using CsCheck;

namespace Cindermoor.Interop.Tests;

public sealed class AmountTests
{
    [Theory]
    [InlineData("0", "00")]
    [InlineData("127", "7F")]
    [InlineData("128", "0080")]
    [InlineData("-1", "FF")]
    [InlineData("-128", "80")]
    [InlineData("-129", "FF7F")]
    [InlineData("1000000000000000000", "0DE0B6B3A7640000")]
    [InlineData("-1000000000000000000", "F21F494C589C0000")]
    public void TokensTravelInTheShortestSignedForm(string baseUnits, string bytes)
    {
        var value = TokenValue.Parse(baseUnits);
        Assert.Equal(bytes, Convert.ToHexString(value.Serialize().Value.Span));
        Assert.Equal(value, TokenValue.Deserialize(value.Serialize()));
    }

    [Theory]
    [InlineData("000080", 128)]
    [InlineData("FFFF", -1)]
    [InlineData("", 0)]
    public void LongerFormsOfATokenAmountAreRead(string bytes, int expected) => Assert.True(new TokenValue(Convert.FromHexString(bytes)) == expected);

    [Theory]
    [InlineData("0.0000000000000000019", "1")]
    [InlineData("-0.0000000000000000019", "-1")]
    [InlineData("-0.0000000000000000005", "0")]
    [InlineData("2.5", "2500000000000000000")]
    public void FractionsOfABaseUnitAreCutOff(string tokens, string baseUnits) => Assert.Equal(baseUnits, TokenValue.FromEther(Decimal(tokens)).ToString());

    [Fact]
    public void TokenArithmeticCutsTowardsZero()
    {
        var seven = new TokenValue(7);
        Assert.True(seven / 2 == 3 && -seven / 2 == -3);
        Assert.True((-seven).DivRem(2, out var rest) == -3 && rest == -1);
        Assert.True(new TokenValue(3).MultiplyWithFloor(0.5) == 1 && new TokenValue(-3).MultiplyWithFloor(0.5m) == -1);
        Assert.Equal("0." + new string('3', BigDecimal.Precision), (new TokenValue(1) / new TokenValue(3)).ToString());
        Assert.Throws<DivideByZeroException>(() => seven / TokenValue.Zero);
        Assert.Throws<ArgumentException>(() => seven.CompareTo(null));
    }

    [Theory]
    [InlineData("12.3456789019", 12, 345_678_901)]
    [InlineData("-2.5", -2, -500_000_000)]
    [InlineData("1.9999999999", 1, 999_999_999)]
    [InlineData("0.0000000009", 0, 0)]
    [InlineData("-9223372036854775808", long.MinValue, 0)]
    public void DecimalsAreSplitWithoutRounding(string value, long units, int nanos) =>
        Assert.Equal(new DecimalValue(units, nanos), (DecimalValue)Decimal(value));

    [Fact]
    public void ADecimalOutsideTheRangeIsRefused()
    {
        Assert.Throws<OverflowException>(() => (DecimalValue)9_223_372_036_854_775_808m);
        Assert.Equal(2.5m, (decimal)new DecimalValue(1, 1_500_000_000));
    }

    [Fact]
    public void BigDecimalsKeepEveryDigitOfADecimal() =>
        Gen.Decimal.Sample(value =>
        {
            var exact = new BigDecimal(value);
            return (decimal)exact == value
                && exact.Exponent <= 0
                && (exact.Exponent == 0 || exact.Mantissa % 10 != 0)
                && exact.ToString() == value.ToString("0.############################", CultureInfo.InvariantCulture);
        });

    [Fact]
    public void DigitsAreCountedExactlyAroundPowersOfTen() =>
        Gen.Int[0, 120]
            .Sample(power =>
            {
                var round = BigInteger.Pow(10, power);
                return round.NumberOfDigits() == power + 1 && (-round).NumberOfDigits() == power + 1 && (round - 1).NumberOfDigits() == Math.Max(1, power);
            });

    static decimal Decimal(string text) => decimal.Parse(text, CultureInfo.InvariantCulture);
}
