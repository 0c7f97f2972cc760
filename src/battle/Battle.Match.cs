using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;

namespace Orrery;

// How the battle gets its match.
public sealed partial class Battle
{
    const float secondsForOffline = 6f;

    /// <inheritdoc cref="BattleHost.account"/>
    public static IBattleAccount account
    {
        get => BattleHost.account;
        set => BattleHost.account = value;
    }

    /// <summary>Returns the match. The battle only begins if its status is complete.</summary>
    async Task<MatchmakeResponse> FindMatch(CancellationToken cancellationToken) =>
        parameters.type switch
        {
            BattleType.Custom or BattleType.Tutorial or BattleType.MainHub => CreateCustomMatchmakeResponse(),
            BattleType.Replay or BattleType.Simulation when parameters.replayMatchmakeResponse is { } stored => stored.Clone(),
            BattleType.Matchmaking when parameters.gameMode == GameMode.Private => CreatePrivateMatchmakeResponse(),
            BattleType.Matchmaking => await FindMatchOnServer(cancellationToken),
            _ => throw new BattleLoadException($"A battle of type {parameters.type} needs a match from outside, and none was given."),
        };

    MatchmakeResponse CreatePrivateMatchmakeResponse() =>
        new()
        {
            Status = MatchmakingStatus.Complete,
            Match = parameters.matchInfo ?? throw new BattleLoadException("A private battle needs the match of its room."),
        };

    /// <summary>If the server finds none, the player meets a bot on their own machine, in a match that doesn't count.</summary>
    async Task<MatchmakeResponse> FindMatchOnServer(CancellationToken cancellationToken)
    {
        var found = await MatchSearch.Find(parameters, cancellationToken);
        if (found.Status == MatchmakingStatus.Complete || cancellationToken.IsCancellationRequested)
            return found;
        parameters = parameters with { type = BattleType.Custom };
        Engine.current.frame.Post(static () => onMessage?.Invoke("Battle.Offline", secondsForOffline));
        return CreateCustomMatchmakeResponse();
    }

    /// <summary>A match on this machine against a bot.</summary>
    MatchmakeResponse CreateCustomMatchmakeResponse()
    {
        var random = Engine.current.random;
        var maps = parameters.selectedMapIds ?? [];
        var now = Session.current.GetServerTime();
        var player = new MatchPlayer { Profile = account.profile, Slot = MatchPlayerSlot.Player1 };
        player.Units.AddRange(account.deck);
        return new MatchmakeResponse
        {
            Status = MatchmakingStatus.Complete,
            Match = new MatchInfo
            {
                GameMode = GameMode.Default,
                MapId = maps.Length > 0 ? maps[random.Range(0, maps.Length)] : -1,
                Players = { player },
                Expires = Timestamp.FromDateTime(now.AddHours(1)),
                Timestamp = Timestamp.FromDateTime(now),
                MatchId = -1,
                MatchWithBot = true,
                BotLevel = BotLevel.Normal,
                BotName = $"Player_B{random.Range(11, 99)}{random.Range(11, 99)}",
            },
        };
    }
}
