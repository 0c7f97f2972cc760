namespace Cindermoor.Interop;

public sealed class CmTokenPrice(TokenValue value) : UniversalPrice(PriceType.CmToken, (decimal)value.ToEther())
{
    public TokenValue Value { get; } = value;

    public override UniversalPrice Multiply(decimal factor) => new CmTokenPrice(Value.MultiplyWithFloor(factor));

    public override UniversalPrice Invert() => -this;

    public override UniversalPriceProto CreateProto() => new() { CmTokenPrice = new() { Value = Value.Serialize() } };

    public static CmTokenPrice operator -(CmTokenPrice price) => new(-price.Value);

    public static CmTokenPrice operator +(CmTokenPrice a, CmTokenPrice b) => new(a.Value + b.Value);
}
