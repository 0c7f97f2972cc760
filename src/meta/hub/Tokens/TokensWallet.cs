namespace Orrery.Meta;

/// <summary>The player's tokens in the game, exact to the last base unit.</summary>
public sealed class TokensWallet
{
    /// <summary>The only kind of token so far.</summary>
    public ObservableValue<Token> cmToken { get; } = new(new Token { Type = TokenType.CmToken });

    public ObservableValue<Token>? GetToken(TokenType type) => type == TokenType.CmToken ? cmToken : null;

    public bool HasFunds(TokenType type, BigDecimal amount) => GetToken(type) is { } held && AmountOf(held).ToEther() >= amount;

    /// <summary>Returns false and changes nothing if the amount would fall below 0.</summary>
    public bool IncreaseLocal(TokenType type, BigDecimal amount) => Change(type, TokenValue.FromEther(amount));

    /// <summary>False, with nothing changed, if tokens are missing.</summary>
    public bool DecreaseLocal(TokenType type, BigDecimal amount) => Change(type, -TokenValue.FromEther(amount));

    /// <summary>Other tokens stay unchanged.</summary>
    public void UpdateFromServerResponse(IEnumerable<Token> tokens)
    {
        foreach (var token in tokens)
            if (GetToken(token.Type) is { } held)
                held.Value = token;
    }

    bool Change(TokenType type, TokenValue by)
    {
        if (GetToken(type) is not { } held || AmountOf(held) + by is var changed && changed < 0)
            return false;
        held.Value.Amount = changed.Serialize();
        held.Republish();
        return true;
    }

    // A missing amount means 0.
    static TokenValue AmountOf(ObservableValue<Token> held) => held.Value.Amount is { } amount ? new TokenValue(amount) : TokenValue.Zero;
}
