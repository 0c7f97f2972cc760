namespace Cindermoor.Interop;

public sealed class EssencePrice(int value) : UniversalPrice(PriceType.Essence, value)
{
    public int Value { get; } = value;

    public override UniversalPrice Multiply(decimal factor) => new EssencePrice(decimal.ToInt32(Value * factor));

    public override UniversalPrice Invert() => -this;

    public override UniversalPriceProto CreateProto() => new() { EssencePrice = new() { Value = Value } };

    public static EssencePrice operator -(EssencePrice price) => new(checked(-price.Value));

    public static EssencePrice operator +(EssencePrice a, EssencePrice b) => new(checked(a.Value + b.Value));
}
