namespace Orrery.Meta;

/// <summary>Formats prices for players.</summary>
public static class CurrencyUtils
{
    /// <summary>Shown for dollar prices while the token rate is unknown.</summary>
    public const string UNKNOWN_PRICE = "–";

    /// <param name="isShortFormat">Thousands as 1.5K.</param>
    public static string PriceFormatWithRate(UniversalPriceProto price, bool isShortFormat = false) =>
        Read(price) is var (type, value)
            ? PriceFormatWithRate(type, value, isShortFormat)
            : throw new ArgumentOutOfRangeException(nameof(price), "The price has no currency.");

    /// <inheritdoc cref="PriceFormatWithRate(UniversalPriceProto, bool)"/>
    public static string PriceFormatWithRate(UniversalPrice price, bool isShortFormat = false) =>
        PriceFormatWithRate(price.PriceType, price.UniversalValue, isShortFormat);

    static string PriceFormatWithRate(PriceType type, decimal value, bool isShortFormat)
    {
        var shown = type == PriceType.CmTokenUsd ? TokenChangeRate.ApplyRate(value) : value;
        return shown is { } amount ? PriceFormatHelper.ToFormattedString(amount, isShortFormat) : UNKNOWN_PRICE;
    }

    /// <summary>Returns the amount in gold, essence, tokens or dollars; null for a price without a currency.</summary>
    internal static (PriceType type, decimal value)? Read(UniversalPriceProto price) =>
        price.PriceTypeCase switch
        {
            UniversalPriceProto.PriceTypeOneofCase.CmTokenPrice => (PriceType.CmToken, (decimal)TokenValue.Deserialize(price.CmTokenPrice.Value).ToEther()),
            UniversalPriceProto.PriceTypeOneofCase.GoldPrice => (PriceType.Gold, price.GoldPrice.Value),
            UniversalPriceProto.PriceTypeOneofCase.EssencePrice => (PriceType.Essence, price.EssencePrice.Value),
            UniversalPriceProto.PriceTypeOneofCase.CmTokenUsdPrice => (PriceType.CmTokenUsd, price.CmTokenUsdPrice.Value),
            _ => null,
        };
}
