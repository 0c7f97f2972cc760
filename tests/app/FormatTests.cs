namespace Orrery.App.Tests;

public sealed class FormatTests
{
    [Theory]
    [InlineData(0, "0")]
    [InlineData(999, "999")]
    [InlineData(1_000, "1K")]
    [InlineData(1_010, "1.01K")]
    [InlineData(1_999, "1.99K")]
    [InlineData(12_345, "12.34K")]
    [InlineData(999_999, "999.99K")]
    [InlineData(1_500_000, "1.5M")]
    [InlineData(int.MaxValue, "2.14B")]
    [InlineData(-5, "-")]
    public void LargeNumbersAreCutNotRounded(int number, string expected) => Assert.Equal(expected, NumberFormatter.FormatKMB(number));

    [Theory]
    [InlineData("1234.567", false, "1,234.56")]
    [InlineData("12", false, "12")]
    [InlineData("0.5", false, "0.5")]
    [InlineData("1234.5", true, "1.2K")]
    [InlineData("1000", true, "1K")]
    [InlineData("25999", true, "25.9K")]
    [InlineData("999.999", true, "999.99")]
    public void PricesAreCutNotRounded(string amount, bool isShort, string expected) =>
        Assert.Equal(expected, PriceFormatHelper.ToFormattedString(decimal.Parse(amount, System.Globalization.CultureInfo.InvariantCulture), isShort));
}
