using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;
using Backend.Configuration;
using Cindermoor.Interop;
using Cindermoor.Interop.Identity;
using Google.Protobuf.WellKnownTypes;

namespace Backend.Accounts;

/// <summary>Who plays here: accounts, their tokens, and the players that are in memory.</summary>
internal sealed class Players(AccountStore store, CurrentConfig config, TimeProvider clock)
{
    private static readonly TimeSpan LoginLifetime = TimeSpan.FromDays(365);
    private static readonly TimeSpan SessionLifetime = TimeSpan.FromDays(7);
    private static readonly TimeSpan RecheckTime = TimeSpan.FromMinutes(10);
    private static readonly TimeSpan InviteTime = TimeSpan.FromDays(7);

    private readonly ConcurrentDictionary<long, Player> players = new();
    private readonly ConcurrentDictionary<string, (Player Player, DateTimeOffset Expires)> sessions = new();

    /// <summary>A session ended because the player logged in elsewhere.</summary>
    public event Action<long>? SessionReplaced;

    /// <summary>A player's state was stored. The other state is the one before.</summary>
    public event Action<Player, PlayerState>? Changed;

    /// <summary>An unknown account becomes a new player.</summary>
    public (string Token, DateTimeOffset Expires) Login(LoginKind kind, string account)
    {
        long player = store.FindLogin(kind, account) ?? AddPlayer(kind, account);
        return NewToken(TokenKind.Login, player, LoginLifetime);
    }

    /// <returns>Nothing when the login token isn't valid.</returns>
    public (string Token, DateTimeOffset Expires)? StartSession(string loginToken)
    {
        if (FindByLogin(loginToken) is not { } player)
            return null;

        foreach (var (token, _) in sessions.Where(session => session.Value.Player.Id == player.Id))
            sessions.TryRemove(token, out _);
        store.DropTokens(TokenKind.Session, player.Id, clock.GetUtcNow());
        SessionReplaced?.Invoke(player.Id);

        var session = NewToken(TokenKind.Session, player.Id, SessionLifetime);
        sessions[session.Token] = (player, session.Expires);
        return session;
    }

    public Player? FindByLogin(string loginToken) =>
        store.FindToken(Hash(loginToken), TokenKind.Login, clock.GetUtcNow()) is { } id ? Find(id) : null;

    public Player? FindBySession(string sessionToken)
    {
        var now = clock.GetUtcNow();
        if (sessions.TryGetValue(sessionToken, out var session) && session.Expires > now)
            return session.Player;

        // A session outlives the server that started it.
        sessions.TryRemove(sessionToken, out _);
        if (store.FindToken(Hash(sessionToken), TokenKind.Session, now) is not { } id || Find(id) is not { } player)
            return null;
        sessions[sessionToken] = (player, now + RecheckTime);
        return player;
    }

    public Player? Find(long id)
    {
        if (players.TryGetValue(id, out var player))
            return player;
        return store.LoadPlayer(id) is { } state
            ? players.GetOrAdd(id, new Player(id, state, store, (player, before) => Changed?.Invoke(player, before)))
            : null;
    }

    /// <returns>With a refusal, the player who has the account.</returns>
    public (MergeAccountStatus Status, Player? Owner) Link(Player player, LoginKind kind, string account)
    {
        if (store.HasLogin(kind, player.Id))
            return (MergeAccountStatus.PlayerAlreadyHaveLinkedAccount, null);
        if (!store.TryAddLogin(kind, account, player.Id))
            return (MergeAccountStatus.AccountAlreadyLinkedToAnotherPlayer, Find(store.FindLogin(kind, account)!.Value));

        player.Change(state =>
        {
            state.Profile.AuthAccounts.Add(new UserProfile.Types.AuthServiceAccountLink { Type = (AuthServiceAccountType)kind });
            return true;
        });
        return (MergeAccountStatus.Success, null);
    }

    public void Delete(Player player)
    {
        store.DeletePlayer(player.Id);
        players.TryRemove(player.Id, out _);
        foreach (var (token, _) in sessions.Where(session => session.Value.Player == player))
            sessions.TryRemove(token, out _);
    }

    private long AddPlayer(LoginKind kind, string account)
    {
        long? player;
        do
        {
            string name = $"Ebbling{RandomNumberGenerator.GetInt32(1000, 10_000_000)}";
            player = store.AddPlayer(name, id => NewState(id, name));
        }
        while (player is null);

        // Two first logins at once: the earlier one keeps the account.
        if (store.TryAddLogin(kind, account, player.Value))
            return player.Value;
        store.DeletePlayer(player.Value);
        return store.FindLogin(kind, account)!.Value;
    }

    private PlayerState NewState(long id, string name)
    {
        var now = clock.GetUtcNow();
        var state = config.Current.NewPlayer.Clone();
        var profile = state.Profile ??= new UserProfile();
        profile.Base ??= new UserProfile.Types.Base();
        profile.Base.Id = id;
        profile.Base.Name = name;
        profile.Statistics ??= new UserProfile.Types.PersonalStatistics();
        profile.CreateDate = Timestamp.FromDateTimeOffset(now);
        profile.InviteCode = $"EBB{id:D6}";
        profile.InviteStatus = new UserProfile.Types.InviteStatus { ApplyDeadline = Timestamp.FromDateTimeOffset(now + InviteTime) };
        return state;
    }

    private (string Token, DateTimeOffset Expires) NewToken(TokenKind kind, long player, TimeSpan lifetime)
    {
        string token = Convert.ToHexString(RandomNumberGenerator.GetBytes(32));
        var expires = clock.GetUtcNow() + lifetime;
        store.AddToken(Hash(token), kind, player, expires);
        return (token, expires);
    }

    // A stolen database opens no session.
    private static byte[] Hash(string token) => SHA256.HashData(Encoding.UTF8.GetBytes(token));
}
