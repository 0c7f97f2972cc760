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

    public ObservableValue<Currency>? GetCurrency(CurrencyType type) => type switch
    {
        CurrencyType.Gold => gold,
        CurrencyType.VeskShard => veskShard,
        CurrencyType.Essence => essence,
        _ => null,
    };

    /// <summary>What the answer doesn't name stays.</summary>
    public void UpdateFromServerResponse(CurrenciesResponse response)
    {
        foreach (var currency in response.Currencies)
            if (GetCurrency(currency.Type) is { } held)
                held.Value = currency;
        data = response;
    }

    public bool HasFunds(CurrencyType type, decimal amount) => GetCurrency(type) is { } held && held.Value.Amount >= amount;

    /// <summary>False for a price in dollars as long as no rate is known.</summary>
    public bool HasFunds(PriceType type, decimal value) => type switch
    {
        PriceType.Gold => HasFunds(CurrencyType.Gold, value),
        PriceType.Essence => HasFunds(CurrencyType.Essence, value),
        PriceType.CmToken => tokens.HasFunds(TokenType.CmToken, value),
        PriceType.CmTokenUsd => TokenChangeRate.ApplyRate(value) is { } whole && tokens.HasFunds(TokenType.CmToken, whole),
        _ => false,
    };

    public bool HasFunds(UniversalPrice price) => HasFunds(price.PriceType, price.UniversalValue);

    public bool HasFunds(UniversalPriceProto price) => CurrencyUtils.Read(price) is var (type, value) && HasFunds(type, value);

    /// <summary>Changes nothing and gives false when there is less.</summary>
    public bool DecreaseLocal(CurrencyType type, int amount)
    {
        if (GetCurrency(type) is not { } held || held.Value.Amount < amount)
            return false;
        held.Value.Amount -= amount;
        held.Republish();
        return true;
    }

    public bool DecreaseLocal(PriceType type, decimal value) => type switch
    {
        PriceType.Gold => DecreaseLocal(CurrencyType.Gold, decimal.ToInt32(value)),
        PriceType.Essence => DecreaseLocal(CurrencyType.Essence, decimal.ToInt32(value)),
        PriceType.CmToken => tokens.DecreaseLocal(TokenType.CmToken, value),
        PriceType.CmTokenUsd => TokenChangeRate.ApplyRate(value) is { } whole && tokens.DecreaseLocal(TokenType.CmToken, whole),
        _ => false,
    };

    public bool DecreaseLocal(UniversalPrice price) => DecreaseLocal(price.PriceType, price.UniversalValue);

    public bool DecreaseLocal(UniversalPriceProto price) =>
        CurrencyUtils.Read(price) is var (type, value) && DecreaseLocal(type, value);

    /// <summary>Amounts of 0 or less change nothing and give false.</summary>
    public bool IncreaseLocal(CurrencyType type, int amount)
    {
        if (amount <= 0 || GetCurrency(type) is not { } held)
            return false;
        held.Value.Amount += amount;
        held.Republish();
        return true;
    }

    public bool IncreaseLocal(PriceType type, decimal value) => type switch
    {
        PriceType.Gold => IncreaseLocal(CurrencyType.Gold, decimal.ToInt32(value)),
        PriceType.Essence => IncreaseLocal(CurrencyType.Essence, decimal.ToInt32(value)),
        PriceType.CmToken => tokens.IncreaseLocal(TokenType.CmToken, value),
        PriceType.CmTokenUsd => TokenChangeRate.ApplyRate(value) is { } whole && tokens.IncreaseLocal(TokenType.CmToken, whole),
        _ => false,
    };

    public bool IncreaseLocal(UniversalPriceProto price) =>
        CurrencyUtils.Read(price) is var (type, value) && IncreaseLocal(type, value);

    public void ApplyCurrencyReward(RewardProto.Types.CurrencyReward reward) => IncreaseLocal(reward.Type, reward.Amount);

    static TokensWallet tokens => Metagame.tokens.wallet;
}
