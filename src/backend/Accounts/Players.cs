using System.Collections.Concurrent;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using Backend.Configuration;
using Backend.Rules;
using Cindermoor.Interop;
using Cindermoor.Interop.Identity;
using Google.Protobuf.WellKnownTypes;

namespace Backend.Accounts;

/// <summary>Who plays here: accounts, their tokens, and the players that are in memory.</summary>
internal sealed class Players(AccountStore store, CurrentConfig config, NewcomerLimit limit, TimeProvider clock, ILogger<Players> log)
{
    static readonly TimeSpan LoginLifetime = TimeSpan.FromDays(365);
    static readonly TimeSpan SessionLifetime = TimeSpan.FromDays(7);
    static readonly TimeSpan RecheckTime = TimeSpan.FromMinutes(10);

    /// <summary>How long a new player can say who has invited him.</summary>
    static readonly TimeSpan InviteTime = TimeSpan.FromDays(14);

    const string InvitePrefix = "EBB";

    readonly Lock sessionChange = new();
    readonly ConcurrentDictionary<long, Player> players = new();
    readonly ConcurrentDictionary<string, (Player Player, DateTimeOffset Recheck, long Used)> sessions = new();

    /// <summary>A session ended because the player logged in elsewhere.</summary>
    public event Action<long>? SessionReplaced;

    /// <summary>A player's state was stored. The other state is the one before.</summary>
    public event Action<Player, PlayerState>? Changed;

    /// <summary>An unknown account becomes a new player.</summary>
    /// <exception cref="Grpc.Core.RpcException">Too many have come from his address.</exception>
    public (string Token, DateTimeOffset Expires) Login(LoginKind kind, string account, IPAddress? from)
    {
        string key = AccountStore.KeyOf(account);
        var player = store.FindLogin(kind, key);
        if (player is null && !limit.TryAdd(from))
            throw Refusal.TooMany("Too many new players have come from this address. Try again in an hour.");
        while (player is null)
            player = AddPlayer(kind, key, from) ?? store.FindLogin(kind, key);
        return NewToken(TokenKind.Login, player.Value, LoginLifetime);
    }

    /// <returns>Null when the login token isn't valid.</returns>
    public (string Token, DateTimeOffset Expires)? StartSession(string loginToken)
    {
        if (FindByLogin(loginToken) is not { } player)
            return null;

        lock (sessionChange)
        {
            bool isReplaced = store.HasToken(TokenKind.Session, player.Id, clock.GetUtcNow());
            foreach (var (token, former) in sessions.Where(session => session.Value.Player.Id == player.Id))
            {
                sessions.TryRemove(token, out _);
                isReplaced |= IsInUse(former.Used);
            }
            // Others' expired sessions stay for a while: whoever comes back with one may log in again by himself.
            store.DropTokens(TokenKind.Session, player.Id, clock.GetUtcNow() - LoginLifetime);
            if (isReplaced)
                SessionReplaced?.Invoke(player.Id);
            player.EndSession();

            var session = NewToken(TokenKind.Session, player.Id, SessionLifetime);
            sessions[session.Token] = (player, clock.GetUtcNow() + RecheckTime, clock.GetTimestamp());
            return session;
        }
    }

    public Player? FindByLogin(string loginToken) => store.FindToken(Hash(loginToken), TokenKind.Login, clock.GetUtcNow()) is { } id ? Find(id) : null;

    public Player? FindBySession(string sessionToken)
    {
        var now = clock.GetUtcNow();
        if (sessions.TryGetValue(sessionToken, out var session) && session.Recheck > now)
            return session.Player;

        // A session outlives the server that started it, but not the start of another one at the same moment.
        lock (sessionChange)
        {
            // The machine's clock may have been set, by days even. Whoever was here a moment ago stays.
            bool isInUse = sessions.TryRemove(sessionToken, out var known) && IsInUse(known.Used);
            if (store.FindToken(Hash(sessionToken), TokenKind.Session, isInUse ? DateTimeOffset.MinValue : now) is not { } id || Find(id) is not { } player)
                return null;
            // Whoever plays on isn't thrown out.
            store.ProlongToken(Hash(sessionToken), now + SessionLifetime);
            sessions[sessionToken] = (player, now + RecheckTime, clock.GetTimestamp());
            return player;
        }
    }

    /// <summary>The session has ended by itself, not because of another login.</summary>
    public bool HasExpired(string sessionToken) => store.FindToken(Hash(sessionToken), TokenKind.Session, DateTimeOffset.MinValue) is not null;

    public Player? Find(long id)
    {
        if (players.TryGetValue(id, out var player))
            return player;
        return store.LoadPlayer(id) is { } state
            ? players.GetOrAdd(id, new Player(id, state, store, (player, before) => Changed?.Invoke(player, before)))
            : null;
    }

    public Player? FindByInviteCode(string code) =>
        code.Trim().StartsWith(InvitePrefix, StringComparison.OrdinalIgnoreCase) && long.TryParse(code.Trim()[InvitePrefix.Length..], out long id)
            ? Find(id)
            : null;

    /// <returns>With a refusal, the player who has the account.</returns>
    public (MergeAccountStatus Status, Player? Owner) Link(Player player, LoginKind kind, string account)
    {
        string key = AccountStore.KeyOf(account);
        long? owner = store.FindLogin(kind, key);
        if (owner is not null && owner != player.Id)
            return (MergeAccountStatus.AccountAlreadyLinkedToAnotherPlayer, Find(owner.Value));
        if (owner is null && store.HasLogin(kind, player.Id))
            return (MergeAccountStatus.PlayerAlreadyHaveLinkedAccount, null);
        if (owner is null && !store.TryAddLogin(kind, key, player.Id))
            return (MergeAccountStatus.AccountAlreadyLinkedToAnotherPlayer, null);

        // Also when it was linked before: the server may have died between the two changes, or the answer was lost.
        var link = new UserProfile.Types.AuthServiceAccountLink { Type = (AuthServiceAccountType)kind };
        player.Change(state =>
        {
            if (!state.Profile.AuthAccounts.Contains(link))
                state.Profile.AuthAccounts.Add(link);
            return true;
        });
        return (MergeAccountStatus.Success, null);
    }

    public void Delete(Player player)
    {
        lock (sessionChange)
        {
            store.DeletePlayer(player.Id);
            players.TryRemove(player.Id, out _);
            foreach (var (token, _) in sessions.Where(session => session.Value.Player == player))
                sessions.TryRemove(token, out _);
            player.EndSession();
        }
    }

    bool IsInUse(long used) => clock.GetElapsedTime(used) < SessionLifetime;

    long? AddPlayer(LoginKind kind, string key, IPAddress? from)
    {
        string name = PlayerName.Invent();
        var player = store.AddPlayer(kind, key, name, id => NewState(id, name));
        if (player is not null)
            log.LogInformation("{Name} ({Id}) is new, from {Address}.", name, player, from);
        return player;
    }

    PlayerState NewState(long id, string name)
    {
        var now = clock.GetUtcNow();
        var state = config.Current.NewPlayer.Clone();
        var profile = state.Profile ??= new UserProfile();
        profile.Base ??= new UserProfile.Types.Base();
        profile.Base.Id = id;
        profile.Base.Name = name;
        profile.Statistics ??= new UserProfile.Types.PersonalStatistics();
        profile.CreateDate = Timestamp.FromDateTimeOffset(now);
        foreach (var lord in state.Lords.Where(lord => lord.Stacked))
            lord.StakedFrom = Timestamp.FromDateTimeOffset(now);
        foreach (var card in state.Cards)
            Perks.Draw(state, card, config.Current);
        profile.InviteCode = $"{InvitePrefix}{id:D6}";

        QuestBoards.Begin(state, config.Current, now.UtcDateTime);
        profile.InviteStatus = new UserProfile.Types.InviteStatus { ApplyDeadline = Timestamp.FromDateTimeOffset(now + InviteTime) };
        return state;
    }

    (string Token, DateTimeOffset Expires) NewToken(TokenKind kind, long player, TimeSpan lifetime)
    {
        string token = Convert.ToHexString(RandomNumberGenerator.GetBytes(32));
        var expires = clock.GetUtcNow() + lifetime;
        store.AddToken(Hash(token), kind, player, expires);
        return (token, expires);
    }

    // A stolen database opens no session.
    static byte[] Hash(string secret) => SHA256.HashData(Encoding.UTF8.GetBytes(secret));
}
