namespace Cindermoor.Interop;

/// <summary>An amount in one of the game's currencies. Prices never change; every operation gives a new one.</summary>
public abstract class UniversalPrice(PriceType priceType, decimal universalValue)
{
    public PriceType PriceType { get; } = priceType;

    /// <summary>The amount in gold, essence, tokens or US dollars.</summary>
    public decimal UniversalValue { get; } = universalValue;

    /// <summary>Multiplies the amount and keeps the currency. Decimals that the currency doesn't have are cut off.</summary>
    public abstract UniversalPrice Multiply(decimal factor);

    /// <summary>The price with the other sign.</summary>
    public abstract UniversalPrice Invert();

    public abstract UniversalPriceProto CreateProto();

    public static UniversalPrice operator -(UniversalPrice price) => price.Invert();

    /// <param name="value">An amount in gold, essence, tokens or US dollars, as the configuration writes prices.</param>
    public static UniversalPrice Convert(PriceType priceType, decimal value) =>
        priceType switch
        {
            PriceType.CmToken => new CmTokenPrice(TokenValue.FromEther(value)),
            PriceType.Gold => new GoldPrice(decimal.ToInt32(value)),
            PriceType.Essence => new EssencePrice(decimal.ToInt32(value)),
            PriceType.CmTokenUsd => new CmTokenUsdPrice(value),
            _ => throw new NotSupportedException($"Unsupported price type: {priceType}"),
        };
}
