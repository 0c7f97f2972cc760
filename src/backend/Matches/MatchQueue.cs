using Backend.Accounts;
using Backend.Configuration;
using Cindermoor.Interop;

namespace Backend.Matches;

/// <summary>Players who look for an opponent. Those who fit meet at once; who has waited for long enough meets a bot.</summary>
internal sealed class MatchQueue(RunningMatches matches, CurrentConfig config, TimeProvider clock)
{
    readonly Lock gate = new();
    readonly List<Search> waiting = [];

    public async Task<MatchInfo> FindAsync(Player player, MatchmakeRequest request, CancellationToken cancellation)
    {
        var search = new Search(player, matches.CreatePlace(player, request.DeckId, request.ElixirDeckId, request.GameMode), request);
        var patience = PatienceOf(player, request.MatchmakingMode);
        if (patience == TimeSpan.Zero)
            return MeetBot(search);
        Enter(search);
        using var _ = cancellation.Register(() => Leave(search));
        using var timer = clock.CreateTimer(_ => MeetBotAfterAll(search), null, patience, Timeout.InfiniteTimeSpan);
        return await search.Found.Task;
    }

    void Enter(Search search)
    {
        lock (gate)
        {
            // A search that his client has forgotten.
            foreach (var former in waiting.Where(other => other.Player == search.Player).ToList())
                Leave(former);
            var opponent = waiting.Where(other => Fit(other, search)).MinBy(other => Math.Abs(other.Place.Profile.Rating - search.Place.Profile.Rating));
            if (opponent is null)
            {
                waiting.Add(search);
                return;
            }
            waiting.Remove(opponent);
            search.Place.Slot = MatchPlayerSlot.Player2;
            var match = matches.Create(
                search.Request.GameMode,
                CommonMaps(opponent.Maps, search.Maps),
                [(opponent.Player, opponent.Place), (search.Player, search.Place)]
            );
            opponent.Found.TrySetResult(match);
            search.Found.TrySetResult(match);
        }
    }

    void Leave(Search search)
    {
        lock (gate)
            waiting.Remove(search);
        search.Found.TrySetCanceled();
    }

    void MeetBotAfterAll(Search search)
    {
        lock (gate)
        {
            if (waiting.Remove(search))
                search.Found.TrySetResult(MeetBot(search));
        }
    }

    MatchInfo MeetBot(Search search) => matches.Create(search.Request.GameMode, search.Maps, [(search.Player, search.Place)]);

    /// <summary>By the number of battles that the player has behind him.</summary>
    TimeSpan PatienceOf(Player player, MatchmakingMode mode)
    {
        if (mode == MatchmakingMode.WithPlayer)
            return Timeout.InfiniteTimeSpan;
        int games = player.State.Profile.Statistics.GamesCount;
        var rule = config.Current.Server.Matchmaking.OnboardingRules.LastOrDefault(rule => rule.BattleCounter <= games);
        return mode == MatchmakingMode.WithBot || rule is null or { PlayWithBot: true } ? TimeSpan.Zero : TimeSpan.FromMilliseconds(rule.WaitingTimeMs);
    }

    static bool Fit(Search one, Search other) =>
        one.Request.GameMode == other.Request.GameMode
        && one.Request.ClientVersion == other.Request.ClientVersion
        && (one.Maps.Count == 0 || other.Maps.Count == 0 || one.Maps.Intersect(other.Maps).Any());

    public static List<int> CommonMaps(IReadOnlyCollection<int> one, IReadOnlyCollection<int> other) =>
        [
            .. one.Count == 0 ? other
            : other.Count == 0 ? one
            : one.Intersect(other),
        ];

    sealed record Search(Player Player, MatchPlayer Place, MatchmakeRequest Request)
    {
        /// <summary>None for any.</summary>
        public List<int> Maps { get; } = [.. Request.MapId.Where(map => map >= 0)];

        public TaskCompletionSource<MatchInfo> Found { get; } = new(TaskCreationOptions.RunContinuationsAsynchronously);
    }
}
