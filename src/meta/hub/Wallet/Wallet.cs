namespace Orrery.Meta;

/// <summary>
/// Gold, essence and vesk shards. The server decides what the player has; operations ending in Local only repeat what
/// it has already done. Token prices go on to the <see cref="TokensWallet"/>.
/// </summary>
public sealed class Wallet
{
    public ObservableValue<Currency> gold { get; } = new(new Currency { Type = CurrencyType.Gold });
    public ObservableValue<Currency> essence { get; } = new(new Currency { Type = CurrencyType.Essence });
    public ObservableValue<Currency> veskShard { get; } = new(new Currency { Type = CurrencyType.VeskShard });

    /// <summary>The server's last answer.</summary>
    public CurrenciesResponse? data { get; private set; }

    public ObservableValue<Currency>? GetCurrency(CurrencyType type) =>
        type switch
        {
            CurrencyType.Gold => gold,
            CurrencyType.VeskShard => veskShard,
            CurrencyType.Essence => essence,
            _ => null,
        };

    /// <summary>Other currencies stay unchanged.</summary>
    public void UpdateFromServerResponse(CurrenciesResponse response)
    {
        foreach (var currency in response.Currencies)
            if (GetCurrency(currency.Type) is { } held)
                held.Value = currency;
        data = response;
    }

    public bool HasFunds(CurrencyType type, decimal amount) => GetCurrency(type) is { } held && held.Value.Amount >= amount;

    /// <summary>False for a price in dollars as long as no rate is known.</summary>
    public bool HasFunds(PriceType type, decimal value) => CallWallet(type, value, HasFunds, tokens.HasFunds);

    public bool HasFunds(UniversalPrice price) => HasFunds(price.PriceType, price.UniversalValue);

    public bool HasFunds(UniversalPriceProto price) => CurrencyUtils.Read(price) is var (type, value) && HasFunds(type, value);

    /// <summary>False, with nothing changed, if funds are missing.</summary>
    public bool DecreaseLocal(CurrencyType type, int amount)
    {
        if (GetCurrency(type) is not { } held || held.Value.Amount < amount)
            return false;
        held.Value.Amount -= amount;
        held.Republish();
        return true;
    }

    public bool DecreaseLocal(PriceType type, decimal value) =>
        CallWallet(type, value, (currency, amount) => DecreaseLocal(currency, decimal.ToInt32(amount)), tokens.DecreaseLocal);

    public bool DecreaseLocal(UniversalPrice price) => DecreaseLocal(price.PriceType, price.UniversalValue);

    public bool DecreaseLocal(UniversalPriceProto price) => CurrencyUtils.Read(price) is var (type, value) && DecreaseLocal(type, value);

    /// <summary>Amounts of 0 or less change nothing and return false.</summary>
    public bool IncreaseLocal(CurrencyType type, int amount)
    {
        if (amount <= 0 || GetCurrency(type) is not { } held)
            return false;
        held.Value.Amount = Sum(held.Value.Amount, amount);
        held.Republish();
        return true;
    }

    /// <summary>Stops at the highest int, like the server.</summary>
    internal static int Sum(int one, int other) => (int)Math.Min(int.MaxValue, (long)one + other);

    public bool IncreaseLocal(PriceType type, decimal value) =>
        CallWallet(type, value, (currency, amount) => IncreaseLocal(currency, decimal.ToInt32(amount)), tokens.IncreaseLocal);

    public bool IncreaseLocal(UniversalPriceProto price) => CurrencyUtils.Read(price) is var (type, value) && IncreaseLocal(type, value);

    public void ApplyCurrencyReward(RewardProto.Types.CurrencyReward reward) => IncreaseLocal(reward.Type, reward.Amount);

    /// <summary>Calls the wallet that holds the price's currency.</summary>
    static bool CallWallet(PriceType type, decimal value, Func<CurrencyType, decimal, bool> toCurrency, Func<TokenType, BigDecimal, bool> toToken) =>
        type switch
        {
            PriceType.Gold => toCurrency(CurrencyType.Gold, value),
            PriceType.Essence => toCurrency(CurrencyType.Essence, value),
            PriceType.CmToken => toToken(TokenType.CmToken, value),
            PriceType.CmTokenUsd => TokenChangeRate.ApplyRate(value) is { } whole && toToken(TokenType.CmToken, whole),
            _ => false,
        };

    static TokensWallet tokens => Metagame.tokens.wallet;
}
