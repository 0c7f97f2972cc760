namespace Orrery.Meta;

/// <summary>How currencies look and what they are called. Of several entries that fit, the first counts.</summary>
[SingleConfigResource("configs/Meta/CurrencyConfig")]
public sealed class CurrencyConfig : SingleConfig<CurrencyConfig>
{
    public CurrencyDescription[] currenciesParameters = [];

    public bool GetCurrencyDescription(CurrencyType type, out CurrencyDescription description) => Find(entry => entry.type == type, out description);

    public bool GetCurrencyDescription(PriceType type, out CurrencyDescription description) => Find(entry => entry.priceType == type, out description);

    /// <summary>The name of an icon, or none.</summary>
    public string? GetCurrencyIcon(CurrencyType type) => GetCurrencyDescription(type, out var found) ? found.icon : null;

    public string? GetCurrencyIcon(PriceType type) => GetCurrencyDescription(type, out var found) ? found.icon : null;

    public string? GetCurrencyIcon(UniversalPriceProto.PriceTypeOneofCase type) =>
        Find(entry => entry.priceTypeCase == type, out var found) ? found.icon : null;

    bool Find(Predicate<CurrencyDescription> fits, out CurrencyDescription description)
    {
        int index = Array.FindIndex(currenciesParameters, fits);
        description = index < 0 ? default : currenciesParameters[index];
        return index >= 0;
    }

    public struct CurrencyDescription
    {
        /// <summary>The wallet's type; null for tokens, which have their own wallet.</summary>
        public CurrencyType? type;

        /// <summary>The type in offers; null if no offer costs it.</summary>
        public PriceType? priceType;

        /// <summary>The type in the server's answers.</summary>
        public UniversalPriceProto.PriceTypeOneofCase priceTypeCase;

        /// <summary>Name of an icon.</summary>
        public string? icon;

        /// <summary>The icon's colour.</summary>
        public Color color;

        public TextRef? name;
    }
}
