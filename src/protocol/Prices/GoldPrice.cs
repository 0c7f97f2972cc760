namespace Cindermoor.Interop;

public sealed class GoldPrice(int value) : UniversalPrice(PriceType.Gold, value)
{
    public int Value { get; } = value;

    public override UniversalPrice Multiply(decimal factor) => new GoldPrice(decimal.ToInt32(Value * factor));

    public override UniversalPrice Invert() => -this;

    public override UniversalPriceProto CreateProto() => new() { GoldPrice = new() { Value = Value } };

    public static GoldPrice operator -(GoldPrice price) => new(checked(-price.Value));

    public static GoldPrice operator +(GoldPrice a, GoldPrice b) => new(checked(a.Value + b.Value));
}
