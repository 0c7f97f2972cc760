namespace Cindermoor.Interop.Tests;

[Collection("Descriptions")]
public sealed class PriceTests
{
    public static TheoryData<PriceType, double, double, string> Cases =>
        new()
        {
            { PriceType.Gold, 12.9, 12, "{ \"goldPrice\": { \"value\": 12 } }" },
            { PriceType.Essence, -12.9, -12, "{ \"essencePrice\": { \"value\": -12 } }" },
            { PriceType.CmToken, 2.5, 2.5, "{ \"cmTokenPrice\": { \"value\": { \"value\": \"IrHIwSJ6AAA=\" } } }" },
            { PriceType.CmTokenUsd, 0.99, 0.99, "{ \"cmTokenUsdPrice\": { \"value\": { \"nanos\": 990000000 } } }" },
        };

    [Theory]
    [MemberData(nameof(Cases))]
    public void AConfiguredPriceKeepsItsCurrency(PriceType type, double configured, double value, string wire)
    {
        var price = UniversalPrice.Convert(type, (decimal)configured);
        Assert.Equal((type, (decimal)value), (price.PriceType, price.UniversalValue));
        Assert.Equal(wire, price.CreateProto().ToString());
        Assert.Equal((type, -(decimal)value), ((-price).PriceType, (-price).UniversalValue));
    }

    [Theory]
    [InlineData(99, 0.9, 89)]
    [InlineData(-5, 0.5, -2)]
    [InlineData(100, 0.8, 80)]
    public void ADiscountCutsTheFractionOff(int gold, double factor, int expected) =>
        Assert.Equal(expected, Assert.IsType<GoldPrice>(new GoldPrice(gold).Multiply((decimal)factor)).Value);

    [Fact]
    public void AmountsBeyondTheCurrencyAreRefused()
    {
        Assert.Throws<OverflowException>(() => UniversalPrice.Convert(PriceType.Gold, int.MaxValue + 1m));
        Assert.Throws<OverflowException>(() => new EssencePrice(int.MaxValue) + new EssencePrice(1));
        var failure = Assert.Throws<NotSupportedException>(() => UniversalPrice.Convert((PriceType)7, 1));
        Assert.Equal("Unsupported price type: 7", failure.Message);
    }
}
