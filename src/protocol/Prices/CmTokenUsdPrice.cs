namespace Cindermoor.Interop;

/// <summary>A price in US dollars that is paid in tokens, at the rate of the moment.</summary>
public sealed class CmTokenUsdPrice(decimal value) : UniversalPrice(PriceType.CmTokenUsd, value)
{
    public decimal Value { get; } = value;

    public override UniversalPrice Multiply(decimal factor) => new CmTokenUsdPrice(Value * factor);

    public override UniversalPrice Invert() => -this;

    public override UniversalPriceProto CreateProto() => new() { CmTokenUsdPrice = new() { Value = Value } };

    public static CmTokenUsdPrice operator -(CmTokenUsdPrice price) => new(-price.Value);

    public static CmTokenUsdPrice operator +(CmTokenUsdPrice a, CmTokenUsdPrice b) => new(a.Value + b.Value);
}
