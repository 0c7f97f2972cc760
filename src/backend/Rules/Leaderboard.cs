using Backend.Accounts;
using Backend.Configuration;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;

namespace Backend.Rules;

/// <summary>Tours, in whose divisions players are ranked by score.</summary>
internal static class Leaderboard
{
    const int LowestDivision = 1;

    public static LeaderboardSeasonStatus StatusOf(LeaderboardTourConfigProto tour, DateTime now) =>
        now < tour.StartDate.ToDateTime() ? LeaderboardSeasonStatus.Upcoming
        : now < tour.EndDate.ToDateTime() ? LeaderboardSeasonStatus.Active
        : LeaderboardSeasonStatus.Finished;

    public static LeaderboardTourConfigProto? CurrentTour(GameConfig config, DateTime now) =>
        config.Tables.Leaderboard.Tours.FirstOrDefault(tour => StatusOf(tour, now) == LeaderboardSeasonStatus.Active);

    public static TourStanding? StandingIn(PlayerState player, int season, int tour) =>
        player.Tours.FirstOrDefault(standing => standing.Season == season && standing.Tour == tour);

    /// <summary>The lowest one until he joins another.</summary>
    public static int DivisionOf(PlayerState player, LeaderboardTourConfigProto tour) => StandingIn(player, tour.Season, tour.Tour)?.Division ?? LowestDivision;

    /// <summary>None between two tours.</summary>
    public static LeaderboardDivisionConfigProto? CurrentDivisionOf(PlayerState player, GameConfig config, DateTime now) =>
        CurrentTour(config, now) is { } tour ? FindDivision(tour, DivisionOf(player, tour), config) : null;

    /// <summary>Those of his fighters that don't earn in his division.</summary>
    public static IEnumerable<Card> LockedCards(PlayerState player, GameConfig config, DateTime now) =>
        CurrentDivisionOf(player, config, now) is { } division
            ? player.Cards.Where(card => config.Unit(card.UnitId)!.Type == UnitType.Unit && DivisionRules.IsLocked(card, division))
            : [];

    /// <summary>A ranked battle has ended. Nothing happens between two tours.</summary>
    /// <param name="lockedShare">Of his fighters, that many were locked. They earn nothing.</param>
    /// <param name="division">In which he has fought. When the tour has turned meanwhile, the next one finds him there.</param>
    /// <returns>What he has got.</returns>
    public static int AddScore(PlayerState player, int change, GameConfig config, DateTime now, double lockedShare = 0, int division = LowestDivision)
    {
        if (CurrentTour(config, now) is not { } tour)
            return 0;
        var standing = StandingIn(player, tour.Season, tour.Tour) ?? Enter(player, tour, FindDivision(tour, division, config)?.Division ?? LowestDivision);
        int lost = (int)Math.Ceiling(Math.Max(0, change) * lockedShare);
        standing.Score = (int)Math.Clamp((long)standing.Score + change - lost, 0, int.MaxValue);
        standing.LostScore = Wallet.Sum(standing.LostScore, lost);
        standing.Reached = Timestamp.FromDateTime(now);
        return change - lost;
    }

    /// <summary>
    /// The player's own choice, once in a tour. What he has scored before it stays behind: nobody moves on to where his score would earn
    /// more.
    /// </summary>
    public static void Join(PlayerState player, LeaderboardTourConfigProto tour, int division, GameConfig config, DateTime now)
    {
        if (StatusOf(tour, now) != LeaderboardSeasonStatus.Active)
            throw Refusal.NotPossible("The tour doesn't run.");
        var wanted = FindDivision(tour, division, config) ?? throw Refusal.NotFound("There is no such division.");
        var standing = StandingIn(player, tour.Season, tour.Tour);
        if (standing is { IsChosen: true })
            throw Refusal.NotPossible("The player has a division until the tour ends.");
        if (!player.Cards.Any(card => !DivisionRules.IsLocked(card, wanted)))
            throw Refusal.NotPossible("No card of the player may fight there.");
        if (standing?.Division != division)
        {
            if (standing is not null)
                player.Tours.Remove(standing);
            standing = Enter(player, tour, division);
            standing.Reached = Timestamp.FromDateTime(now);
        }
        standing.IsChosen = true;
    }

    /// <summary>Nobody wins a division with cards that have no place in it, not even alone.</summary>
    public static bool WinsNothing(TourStanding standing) => standing.LostScore > 0 && standing.Score <= standing.LostScore;

    /// <summary>Gives the rewards of a finished tour, once. None for a place without any.</summary>
    /// <param name="place">1 for the first.</param>
    public static List<RewardProto> Collect(PlayerState player, LeaderboardTourConfigProto tour, int place, GameConfig config)
    {
        var standing = StandingIn(player, tour.Season, tour.Tour)!;
        if (standing.RewardsTaken)
            throw Refusal.NotPossible("The rewards are taken already.");
        standing.RewardsTaken = true;
        var rewards = Reward(player, standing, tour, place, config);
        if (rewards.Count == 0 && standing.Score > 0)
            News.Tell(player, "News.TourLostHeader", WinsNothing(standing) ? "News.TourWeakText" : "News.TourLostText", [], screen: "LeaderboardScreen");
        return rewards;
    }

    /// <summary>Whoever hasn't fetched his rewards gets them when the calendar forgets the tour.</summary>
    /// <param name="placeIn">His place, 1 for the first.</param>
    public static void HandOutForgotten(PlayerState player, Func<TourStanding, int> placeIn, GameConfig config)
    {
        var (tours, rewards) = (config.Tables.Leaderboard.Tours, new List<RewardProto>());
        // Its repetitions bring the same.
        var last = tours.MaxBy(tour => tour.StartDate.ToDateTime());
        foreach (var standing in player.Tours.Where(standing => !tours.Any(tour => tour.Season == standing.Season && tour.Tour == standing.Tour)).ToList())
        {
            player.Tours.Remove(standing);
            if (!standing.RewardsTaken && last is not null)
                rewards.AddRange(Reward(player, standing, last, placeIn(standing), config));
        }
        if (rewards.Count > 0)
            News.Tell(player, "News.TourOverHeader", "News.TourOverText", rewards);
    }

    // Who has joined and not fought has a place, too.
    static List<RewardProto> Reward(PlayerState player, TourStanding standing, LeaderboardTourConfigProto tour, int place, GameConfig config) =>
        standing.Score == 0 || WinsNothing(standing)
            ? []
            :
            [
                .. config
                    .Tables.Leaderboard.Rewards.Where(row =>
                        row.Season == tour.Season
                        && row.Tour == tour.Tour
                        && row.Division == standing.Division
                        && row.StartPlace <= place
                        && place <= row.EndPlace
                    )
                    .SelectMany(row => Rewards.Grant(player, row.RewardId, player.Profile.League, config)),
            ];

    public static LeaderboardDivisionConfigProto? FindDivision(LeaderboardTourConfigProto tour, int division, GameConfig config) =>
        DivisionsOf(tour, config).FirstOrDefault(row => row.Division == division);

    /// <summary>Empty between two tours.</summary>
    public static List<LeaderboardDivisionConfigProto> CurrentDivisions(GameConfig config, DateTime now) =>
        CurrentTour(config, now) is { } tour ? [.. DivisionsOf(tour, config)] : [];

    static IEnumerable<LeaderboardDivisionConfigProto> DivisionsOf(LeaderboardTourConfigProto tour, GameConfig config) =>
        config.Tables.Leaderboard.Divisions.Where(division => division.Season == tour.Season && division.Tour == tour.Tour);

    static TourStanding Enter(PlayerState player, LeaderboardTourConfigProto tour, int division)
    {
        var entered = new TourStanding
        {
            Season = tour.Season,
            Tour = tour.Tour,
            Division = division,
        };
        player.Tours.Add(entered);
        return entered;
    }
}
