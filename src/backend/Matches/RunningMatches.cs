using System.Collections.Concurrent;
using System.Security.Cryptography;
using Backend.Accounts;
using Backend.Configuration;
using Backend.Rules;
using Cindermoor.Interop;
using Google.Protobuf;
using Google.Protobuf.WellKnownTypes;

namespace Backend.Matches;

/// <summary>The battles that people are in, by their numbers.</summary>
internal sealed class RunningMatches(CurrentConfig config, TimeProvider clock, ILogger<RunningMatches> log)
{
    static readonly TimeSpan Lifetime = TimeSpan.FromHours(1);

    /// <summary>Both machines load the battle in this time, so that neither begins late.</summary>
    static readonly TimeSpan StartDelay = TimeSpan.FromSeconds(3);

    readonly ConcurrentDictionary<long, Match> matches = new();

    // Never the same number twice, also after a new start.
    long lastId = config.Now.Ticks / TimeSpan.TicksPerMillisecond;

    /// <param name="people">Everybody in the match, and in the same order his place in it. One who plays alone meets a bot.</param>
    /// <param name="maps">Those to choose from; none for any.</param>
    public MatchInfo Create(GameMode mode, IReadOnlyList<int> maps, IReadOnlyList<(Player Player, MatchPlayer Place)> people)
    {
        var now = config.Now;
        foreach (var (id, _) in matches.Where(entry => entry.Value.Info.Expires.ToDateTime() < now))
            matches.TryRemove(id, out _);

        var match = new MatchInfo
        {
            MatchId = Interlocked.Increment(ref lastId),
            GameMode = mode,
            MapId = maps.Count > 0 ? maps[Random.Shared.Next(maps.Count)] : -1,
            Players = { people.Select(person => person.Place) },
            Timestamp = Timestamp.FromDateTime(now + StartDelay),
            Expires = Timestamp.FromDateTime(now + Lifetime),
            P2PCipherKey = ByteString.CopyFrom(RandomNumberGenerator.GetBytes(32)),
        };
        if (people.Count(person => person.Place.Slot != MatchPlayerSlot.Spectator) == 1)
            AddBot(match);
        matches[match.MatchId] = new Match(match, people.Select(person => person.Player), config, clock, log);
        return match;
    }

    public MatchPlayer CreatePlace(Player player, int deckId, int elixirDeckId, GameMode mode)
    {
        var place = MatchPlayers.Create(player.State, deckId, elixirDeckId, mode, config.Current);
        if (Leaderboard.CurrentTour(config.Current, config.Now) is not { } tour)
            return place;
        place.Division = Leaderboard.DivisionOf(player.State, tour, config.Current);
        if (mode == GameMode.Default && Leaderboard.FindDivision(tour, place.Division, config.Current) is { } division)
            MatchPlayers.Limit(place, division, config.Current);
        return place;
    }

    /// <returns>Null for a match that the player isn't in, or that is long over.</returns>
    public (Match Match, Seat Seat)? Find(long id, Player player) =>
        matches.TryGetValue(id, out var match) && match.Find(player) is { } seat ? (match, seat) : null;

    /// <summary>Brings all of them to an end before the server closes. That takes some seconds at most.</summary>
    public Task CloseAsync(TimeProvider patience) => Task.WhenAll(matches.Values.Select(match => match.CloseAsync(patience)));

    void AddBot(MatchInfo match)
    {
        var player = match.Players[0];
        match.MatchWithBot = true;
        match.BotName = PlayerName.Invent();
        match.BotLevel = config.Current.Server.Matchmaking.BotLevels.Last(row => row.BotRatingMin <= player.Profile.Rating).BotLevel;
        match.Players.Add(MatchPlayers.CreateBot(player, match.BotName));
    }
}
