using Backend.Accounts;
using Backend.Configuration;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;

namespace Backend.Rules;

/// <summary>Tours, in whose divisions players are ranked by score.</summary>
internal static class Leaderboard
{
    public static LeaderboardSeasonStatus StatusOf(LeaderboardTourConfigProto tour, DateTime now) =>
        now < tour.StartDate.ToDateTime() ? LeaderboardSeasonStatus.Upcoming
        : now < tour.EndDate.ToDateTime() ? LeaderboardSeasonStatus.Active
        : LeaderboardSeasonStatus.Finished;

    public static LeaderboardTourConfigProto? CurrentTour(GameConfig config, DateTime now) =>
        config.Tables.Leaderboard.Tours.FirstOrDefault(tour => StatusOf(tour, now) == LeaderboardSeasonStatus.Active);

    public static TourStanding? StandingIn(PlayerState player, int season, int tour) =>
        player.Tours.FirstOrDefault(standing => standing.Season == season && standing.Tour == tour);

    /// <summary>Until he joins one or has a score, the highest division in which all fighters of his deck may fight.</summary>
    public static int DivisionOf(PlayerState player, LeaderboardTourConfigProto tour, GameConfig config)
    {
        if (StandingIn(player, tour.Season, tour.Tour) is { } standing)
            return standing.Division;
        var fighters = player
            .Decks.SelectMany(deck => deck.Slots)
            .Where(slot => slot.HasCard)
            .Select(slot => player.Cards.FirstOrDefault(card => card.Id == slot.CardId))
            .Where(card => card is not null && config.Unit(card.UnitId)!.Type == UnitType.Unit)
            .ToList();
        return DivisionsOf(tour, config)
            .Where(division => fighters.All(card => MayFight(card!, division)))
            .Select(division => division.Division)
            .DefaultIfEmpty(1)
            .Max();
    }

    /// <summary>A ranked battle has ended. Nothing happens between two tours.</summary>
    public static void AddScore(PlayerState player, int change, GameConfig config, DateTime now)
    {
        if (CurrentTour(config, now) is not { } tour)
            return;
        var standing = StandingIn(player, tour.Season, tour.Tour) ?? Enter(player, tour, DivisionOf(player, tour, config), config);
        standing.Score = (int)Math.Clamp((long)standing.Score + change, 0, int.MaxValue);
        standing.Reached = Timestamp.FromDateTime(now);
    }

    /// <summary>The player's own choice, once in a tour: nobody moves on to where his score would earn more.</summary>
    public static void Join(PlayerState player, LeaderboardTourConfigProto tour, int division, GameConfig config, DateTime now)
    {
        if (StatusOf(tour, now) != LeaderboardSeasonStatus.Active)
            throw Refusal.NotPossible("The tour doesn't run.");
        var wanted = FindDivision(tour, division, config) ?? throw Refusal.NotFound("There is no such division.");
        if (StandingIn(player, tour.Season, tour.Tour) is not null)
            throw Refusal.NotPossible("The player has a division until the tour ends.");
        if (!player.Cards.Any(card => MayFight(card, wanted)))
            throw Refusal.NotPossible("No card of the player may fight there.");
        Enter(player, tour, division, config).Reached = Timestamp.FromDateTime(now);
    }

    /// <summary>Gives the rewards of a finished tour, once. None for a place without any.</summary>
    /// <param name="place">1 for the first.</param>
    public static List<RewardProto> Collect(PlayerState player, LeaderboardTourConfigProto tour, int place, GameConfig config)
    {
        var standing = StandingIn(player, tour.Season, tour.Tour)!;
        if (standing.RewardsTaken)
            throw Refusal.NotPossible("The rewards are taken already.");
        standing.RewardsTaken = true;
        if (standing.Score <= 0)
            return [];
        return
        [
            .. config
                .Tables.Leaderboard.Rewards.Where(row =>
                    row.Season == tour.Season && row.Tour == tour.Tour && row.Division == standing.Division && row.StartPlace <= place && place <= row.EndPlace
                )
                .SelectMany(row => Rewards.Grant(player, row.RewardId, player.Profile.League, config)),
        ];
    }

    public static LeaderboardDivisionConfigProto? FindDivision(LeaderboardTourConfigProto tour, int division, GameConfig config) =>
        DivisionsOf(tour, config).FirstOrDefault(row => row.Division == division);

    /// <summary>Empty between two tours.</summary>
    public static List<LeaderboardDivisionConfigProto> CurrentDivisions(GameConfig config, DateTime now) =>
        CurrentTour(config, now) is { } tour ? [.. DivisionsOf(tour, config)] : [];

    static IEnumerable<LeaderboardDivisionConfigProto> DivisionsOf(LeaderboardTourConfigProto tour, GameConfig config) =>
        config.Tables.Leaderboard.Divisions.Where(division => division.Season == tour.Season && division.Tour == tour.Tour);

    static bool MayFight(Card card, LeaderboardDivisionConfigProto division) => card.Level >= division.MinUnitLevel && card.Rarity >= division.MinUnitRarity;

    static TourStanding Enter(PlayerState player, LeaderboardTourConfigProto tour, int division, GameConfig config)
    {
        // The calendar forgets old tours, and with them their rewards.
        var tours = config.Tables.Leaderboard.Tours;
        foreach (var old in player.Tours.Where(standing => !tours.Any(known => known.Season == standing.Season && known.Tour == standing.Tour)).ToList())
            player.Tours.Remove(old);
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
