namespace Cindermoor.Interop.Transport;

/// <summary>How long connections may be silent. Clients and server use the same values.</summary>
public static class ConnectionTimes
{
    /// <summary>A connection without messages is checked at this interval.</summary>
    public static readonly TimeSpan KeepAliveInterval = TimeSpan.FromSeconds(5);

    /// <summary>
    /// After this time without an answer to a check, the connection counts as lost. Until then, for up to both times together, the server may match a
    /// disconnected player with an opponent.
    /// </summary>
    public static readonly TimeSpan KeepAliveTimeout = TimeSpan.FromSeconds(10);

    /// <summary>
    /// In a match, client and server send something every two seconds. After this time without a message, the client reconnects, and the other player is
    /// told to wait.
    /// </summary>
    public static readonly TimeSpan BattleSilence = TimeSpan.FromSeconds(6);

    /// <summary>After this time without a message, the player forfeits.</summary>
    public static readonly TimeSpan BattleAbsence = TimeSpan.FromSeconds(15);

    /// <summary>Against a bot, the battle continues on the client, which later sends what has happened.</summary>
    public static readonly TimeSpan BattleAbsenceFromBot = TimeSpan.FromMinutes(12);
}
