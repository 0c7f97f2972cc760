namespace Backend.Accounts;

// Who may open which account, and with which token.
partial class AccountStore
{
    public long? FindLogin(LoginKind kind, string account)
    {
        lock (reading)
        {
            return (long?)Query("SELECT player FROM logins WHERE kind = $kind AND account = $account", ("$kind", (int)kind), ("$account", account));
        }
    }

    public bool HasLogin(LoginKind kind, long player)
    {
        lock (reading)
        {
            return Query("SELECT 1 FROM logins WHERE kind = $kind AND player = $player", ("$kind", (int)kind), ("$player", player)) is not null;
        }
    }

    /// <returns>False when the account belongs to a player already.</returns>
    public bool TryAddLogin(LoginKind kind, string account, long player) => TryStore(() => TryInsertLogin(kind, account, player));

    public bool HasToken(TokenKind kind, long player, DateTimeOffset now)
    {
        lock (reading)
        {
            return Query(
                "SELECT 1 FROM tokens WHERE kind = $kind AND player = $player AND expires > $now",
                ("$kind", (int)kind),
                ("$player", player),
                ("$now", now.ToUnixTimeSeconds())
            )
                is not null;
        }
    }

    /// <param name="forgotten">What had expired by then is dropped.</param>
    /// <param name="isOnly">Those that the player had are no longer valid.</param>
    public void AddToken(byte[] hash, TokenKind kind, long player, DateTimeOffset forgotten, DateTimeOffset expires, bool isOnly) =>
        TryStore(() =>
        {
            if (isOnly)
                Run("DELETE FROM tokens WHERE kind = $kind AND player = $player", ("$kind", (int)kind), ("$player", player));
            Run("DELETE FROM tokens WHERE expires <= $then", ("$then", forgotten.ToUnixTimeSeconds()));
            Run(
                "INSERT INTO tokens (hash, kind, player, expires) VALUES ($hash, $kind, $player, $expires)",
                ("$hash", hash),
                ("$kind", (int)kind),
                ("$player", player),
                ("$expires", expires.ToUnixTimeSeconds())
            );
            return true;
        });

    public void DeleteTokens(TokenKind kind, long player) =>
        TryStore(() =>
        {
            Run("DELETE FROM tokens WHERE kind = $kind AND player = $player", ("$kind", (int)kind), ("$player", player));
            return true;
        });

    public long? FindToken(byte[] hash, TokenKind kind, DateTimeOffset now)
    {
        lock (reading)
        {
            return (long?)Query(
                "SELECT player FROM tokens WHERE hash = $hash AND kind = $kind AND expires > $now",
                ("$hash", hash),
                ("$kind", (int)kind),
                ("$now", now.ToUnixTimeSeconds())
            );
        }
    }

    public void ProlongToken(byte[] hash, DateTimeOffset expires) =>
        TryStore(() =>
        {
            Run("UPDATE tokens SET expires = $expires WHERE hash = $hash", ("$hash", hash), ("$expires", expires.ToUnixTimeSeconds()));
            return true;
        });

    bool TryInsertLogin(LoginKind kind, string account, long player) =>
        TryRun(
            "INSERT INTO logins (kind, account, player) VALUES ($kind, $account, $player)",
            ("$kind", (int)kind),
            ("$account", account),
            ("$player", player)
        );
}
