using System.Collections.Concurrent;
using Backend.Accounts;
using Backend.Configuration;
using Backend.Rules;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;

namespace Backend.Services;

/// <summary>The battles that players are in, each against a bot. A battle ends once, however often its end is reported.</summary>
internal sealed class Matches(CurrentConfig config)
{
    static readonly TimeSpan Lifetime = TimeSpan.FromHours(1);

    readonly ConcurrentDictionary<long, Match> matches = new();

    // Never the same number twice, also after a new start.
    long lastId = config.Now.Ticks / TimeSpan.TicksPerMillisecond;

    public MatchInfo Create(Player player, MatchmakeRequest request, string address)
    {
        var now = config.Now;
        foreach (var (id, _) in matches.Where(entry => entry.Value.Info.Expires.ToDateTime() < now))
            matches.TryRemove(id, out _);

        var state = player.State;
        string botName = PlayerName.Invent();
        var own = MatchPlayers.Create(state, request.DeckId, request.GameMode, config.Current);
        if (Leaderboard.CurrentTour(config.Current, now) is { } tour)
            own.Division = Leaderboard.DivisionOf(state, tour, config.Current);
        var match = new MatchInfo
        {
            MatchId = Interlocked.Increment(ref lastId),
            GameMode = request.GameMode,
            MapId = request.MapId.Count > 0 ? request.MapId[Random.Shared.Next(request.MapId.Count)] : -1,
            ServiceUrl = new ServiceUrl { Urls = { address } },
            Players = { own, MatchPlayers.CreateBot(own, botName) },
            Timestamp = Timestamp.FromDateTime(now),
            Expires = Timestamp.FromDateTime(now + Lifetime),
            MatchWithBot = true,
            BotName = botName,
            BotLevel = config.Current.Server.Matchmaking.BotLevels.Last(row => row.BotRatingMin <= own.Profile.Rating).BotLevel,
        };
        matches[match.MatchId] = new Match(match, player);
        return match;
    }

    /// <returns>Nothing for a match that the player isn't in, or that is long over.</returns>
    public Match? Find(long id, Player player) => matches.TryGetValue(id, out var match) && match.Player == player ? match : null;

    public BattleFinishMatchResponse Finish(Match match, BattleFinishMatchRequest request, PlayerBattleStatistics done)
    {
        var result = request.Players.FirstOrDefault(player => player.Id == match.Player.Id)?.Result ?? FinishMatchResult.Undefined;
        if (result is not (FinishMatchResult.Win or FinishMatchResult.Draw or FinishMatchResult.Defeat))
            throw Refusal.BadRequest("The player's result is missing.");
        lock (match)
        {
            return match.Answer ??= match.Player.Change(player =>
                MatchResults.Apply(player, match.Info.GameMode, result, done, config.Current, config.Now));
        }
    }

    public sealed class Match(MatchInfo info, Player player)
    {
        public MatchInfo Info => info;
        public Player Player => player;
        public BattleFinishMatchResponse? Answer { get; set; }
    }
}
