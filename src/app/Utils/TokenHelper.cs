namespace Orrery.App;

/// <summary>Amounts of the game's token in whole tokens.</summary>
public static class TokenHelper
{
    public static BigDecimal GetAmount(Token token) => ToEther(token.Amount);

    public static BigDecimal ToEther(TokenValueSerialized valueSerialized) => new TokenValue(valueSerialized).ToEther();

    public static TokenValueSerialized FromEther(BigDecimal value) => TokenValue.FromEther(value).Serialize();

    public static string ToFormattedString(BigDecimal amount, bool isShortFormat) => PriceFormatHelper.ToFormattedString((decimal)amount, isShortFormat);
}
