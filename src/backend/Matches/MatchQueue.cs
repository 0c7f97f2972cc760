using Backend.Accounts;
using Backend.Configuration;
using Backend.Referees;
using Backend.Rules;
using Cindermoor.Interop;

namespace Backend.Matches;

/// <summary>
/// Players who look for an opponent. Those of like rating meet at once, and after a while everybody who is there; who has waited for
/// long enough meets a bot.
/// </summary>
internal sealed class MatchQueue(
    RunningMatches matches,
    Attendance attendance,
    RefereeQueue referees,
    LocalBackendOptions options,
    CurrentConfig config,
    TimeProvider clock
)
{
    /// <summary>Friends don't press the button in the same second.</summary>
    static readonly TimeSpan PatienceWithOthers = TimeSpan.FromSeconds(25),
        TimeToMeetAnybody = TimeSpan.FromSeconds(15),
        LookInterval = TimeSpan.FromSeconds(1);

    /// <summary>For those who hear that they play for nothing. They may look for the right version in place of it.</summary>
    static readonly TimeSpan TimeToRead = TimeSpan.FromSeconds(6);

    const int MostNames = 3;

    readonly Lock gate = new();
    readonly List<Search> waiting = [];

    /// <param name="tell">Gets who else is here, when that changes.</param>
    public async Task<MatchInfo> FindAsync(Player player, MatchmakeRequest request, Action<MatchmakeResponse> tell, CancellationToken cancellation)
    {
        CheckMode(player, request.GameMode);
        var place = matches.CreatePlace(player, request.DeckId, request.ElixirDeckId, request.GameMode);
        bool isUnlikeServer = await referees.IsUnlikeAsync(request.ClientVersion);
        if (isUnlikeServer)
        {
            tell(new MatchmakeResponse { Status = MatchmakingStatus.Waiting, IsUnlikeServer = true });
            await Task.Delay(TimeToRead, clock, cancellation);
        }
        var search = new Search(player, place, request, MapsFor(request, isUnlikeServer), isUnlikeServer, tell, clock.GetTimestamp());
        if (WantsBot(search))
            return MeetBot(search);
        Enter(search);
        using var _ = cancellation.Register(() => Leave(search));
        using var timer = clock.CreateTimer(_ => Look(search), null, LookInterval, LookInterval);
        return await search.Found.Task;
    }

    /// <summary>What the menu offers. Nobody deceives himself on a server of his own.</summary>
    void CheckMode(Player player, GameMode mode)
    {
        if (mode is not (GameMode.Default or GameMode.Arcade or GameMode.Public))
            throw Refusal.BadRequest(mode == GameMode.Private ? "Private matches begin in a room." : "There is no such mode.");
        if (mode == GameMode.Default && options.HasStrangers && player.State.Profile.Base.Rating < config.Current.Server.RankedRating)
            throw Refusal.NotPossible($"Ranked matches begin at {config.Current.Server.RankedRating} trophies.");
    }

    /// <summary>Nobody chooses his own among strangers. Games with other content know best which maps they have.</summary>
    List<int> MapsFor(MatchmakeRequest request, bool isUnlikeServer) =>
        options.HasStrangers && !isUnlikeServer ? [.. config.Current.Server.MatchMaps] : [.. request.MapId.Where(map => map >= 0)];

    void Enter(Search search)
    {
        lock (gate)
        {
            // A search that his client has forgotten.
            foreach (var former in waiting.Where(other => other.Player == search.Player).ToList())
                Leave(former);
            waiting.Add(search);
        }
        Look(search);
    }

    void Leave(Search search)
    {
        lock (gate)
            waiting.Remove(search);
        search.Found.TrySetCanceled();
    }

    void Look(Search search)
    {
        lock (gate)
        {
            if (!waiting.Contains(search))
                return;
            var opponent = waiting
                .Where(other => other != search && Fit(other, search) && DistanceOf(other, search) <= Math.Max(ReachOf(other), ReachOf(search)))
                .MinBy(other => DistanceOf(other, search));
            if (opponent is not null)
                Meet(opponent, search);
            else if (clock.GetElapsedTime(search.Start) >= PatienceOf(search))
            {
                waiting.Remove(search);
                search.Found.TrySetResult(MeetBot(search));
            }
            else
                TellOthers(search);
        }
    }

    void Meet(Search one, Search other)
    {
        // Who has come first has the first place.
        var (first, second) = waiting.IndexOf(one) < waiting.IndexOf(other) ? (one, other) : (other, one);
        waiting.Remove(one);
        waiting.Remove(other);
        var mode = first.Request.GameMode == second.Request.GameMode ? first.Request.GameMode : GameMode.Public;
        var (left, right) = (PlaceIn(first, mode), PlaceIn(second, mode));
        right.Slot = MatchPlayerSlot.Player2;
        var match = matches.Create(mode, CommonMaps(first.Maps, second.Maps), [(first.Player, left), (second.Player, right)], first.IsUnlikeServer);
        first.Found.TrySetResult(match);
        second.Found.TrySetResult(match);
    }

    /// <summary>Ranked battles have cards of their own strength.</summary>
    MatchPlayer PlaceIn(Search search, GameMode mode) =>
        search.Request.GameMode == mode ? search.Place : matches.CreatePlace(search.Player, search.Request.DeckId, search.Request.ElixirDeckId, mode);

    void TellOthers(Search search)
    {
        var others = FindOthers(search.Player);
        var answer = new MatchmakeResponse
        {
            Status = MatchmakingStatus.Waiting,
            IsUnlikeServer = search.IsUnlikeServer,
            OthersCount = others.Count,
            Others = { others.Take(MostNames).Select(static other => other.State.Profile.Base.Name) },
            OthersAreUnlike = waiting.Count > 1 && waiting.TrueForAll(other => other == search || other.Request.ClientVersion != search.Request.ClientVersion),
        };
        if (answer.Equals(search.Told))
            return;
        search.Told = answer;
        search.Tell(answer);
    }

    MatchInfo MeetBot(Search search) => matches.Create(search.Request.GameMode, search.Maps, [(search.Player, search.Place)], search.IsUnlikeServer);

    List<Player> FindOthers(Player player) => attendance.FindOthers(player).FindAll(other => !matches.IsPlaying(other));

    bool WantsBot(Search search) => search.Request.MatchmakingMode == MatchmakingMode.WithBot || RuleOf(search) is null or { PlayWithBot: true };

    /// <summary>By the number of battles that the player has behind him.</summary>
    MatchmakingOnboardingRulesConfigProto? RuleOf(Search search)
    {
        int games = search.Player.State.Profile.Statistics.GamesCount;
        return config.Current.Server.Matchmaking.OnboardingRules.LastOrDefault(rule => rule.BattleCounter <= games);
    }

    /// <summary>Who is alone here has nobody to wait for.</summary>
    TimeSpan PatienceOf(Search search)
    {
        if (search.Request.MatchmakingMode == MatchmakingMode.WithPlayer)
            return TimeSpan.MaxValue;
        return FindOthers(search.Player).Count > 0 ? PatienceWithOthers : TimeSpan.FromMilliseconds(RuleOf(search)?.WaitingTimeMs ?? 0);
    }

    /// <summary>A ranked player and a beginner meet when nobody else has come.</summary>
    static int DistanceOf(Search one, Search other) =>
        one.Request.GameMode == other.Request.GameMode ? Math.Abs(one.Place.Profile.Rating - other.Place.Profile.Rating) : int.MaxValue;

    /// <summary>How far off an opponent's rating may be by now.</summary>
    int ReachOf(Search search)
    {
        var waited = clock.GetElapsedTime(search.Start);
        if (waited >= TimeToMeetAnybody)
            return int.MaxValue;
        var bracket = config.Current.Server.Matchmaking.Brackets.Last(row => row.BracketMin <= Math.Max(0, search.Place.Profile.Rating));
        return bracket.DistanceStart + (int)(waited.TotalSeconds / Math.Max(1, bracket.DistanceExpansionSec)) * bracket.ExpansionRate;
    }

    static bool Fit(Search one, Search other) =>
        (one.Request.GameMode == other.Request.GameMode || (HasOwnCards(one) && HasOwnCards(other)))
        && one.Request.ClientVersion == other.Request.ClientVersion
        && (one.Maps.Count == 0 || other.Maps.Count == 0 || one.Maps.Intersect(other.Maps).Any());

    static bool HasOwnCards(Search search) => search.Request.GameMode is GameMode.Default or GameMode.Public;

    public static List<int> CommonMaps(IReadOnlyCollection<int> one, IReadOnlyCollection<int> other) =>
        [
            .. one.Count == 0 ? other
            : other.Count == 0 ? one
            : one.Intersect(other),
        ];

    /// <param name="Maps">None for any.</param>
    sealed record Search(
        Player Player,
        MatchPlayer Place,
        MatchmakeRequest Request,
        List<int> Maps,
        bool IsUnlikeServer,
        Action<MatchmakeResponse> Tell,
        long Start
    )
    {
        public MatchmakeResponse? Told { get; set; }

        public TaskCompletionSource<MatchInfo> Found { get; } = new(TaskCreationOptions.RunContinuationsAsynchronously);
    }
}
