using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;

namespace Orrery;

public sealed partial class Battle
{
    /// <inheritdoc cref="BattleHost.account"/>
    public static IBattleAccount account
    {
        get => BattleHost.account;
        set => BattleHost.account = value;
    }

    async Task<MatchmakeResponse> FindMatch() => parameters.type switch
    {
        BattleType.Custom or BattleType.Tutorial or BattleType.MainHub => CreateCustomMatchmakeResponse(),
        BattleType.Replay or BattleType.Simulation when parameters.replayMatchmakeResponse is { } stored => stored.Clone(),
        BattleType.Matchmaking when parameters is { gameMode: GameMode.Private, matchInfo: { } match }
            => new MatchmakeResponse { Status = MatchmakingStatus.Complete, Match = match },
        BattleType.Matchmaking => await MatchServer.Find(parameters),
        _ => throw new BattleLoadException($"A battle of type {parameters.type} needs a match from outside, and none was given."),
    };

    /// <summary>A match on this machine against a bot.</summary>
    MatchmakeResponse CreateCustomMatchmakeResponse()
    {
        var random = Engine.current.random;
        var maps = parameters.selectedMapIds ?? [];
        var now = DateTime.UtcNow;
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
