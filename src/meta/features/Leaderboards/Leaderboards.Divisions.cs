namespace Orrery.Meta;

// What the configuration says about tours and their divisions.
public sealed partial class Leaderboards
{
    static IEnumerable<LeaderboardDivisionConfigProto> divisions => ServerConfigs.leaderboard?.Divisions ?? [];

    public LeaderboardTourInfo? GetActiveTour() => FindTour(LeaderboardSeasonStatus.Active);

    /// <summary>0 between tours, and before he has fought in this one or chosen a division.</summary>
    public int GetActiveDivision() => GetActiveTour()?.Division ?? 0;

    public LeaderboardDivisionConfigProto? GetDivisionConfig(int season, int tour, int division) =>
        divisions.FirstOrDefault(row => row.Season == season && row.Tour == tour && row.Division == division);

    /// <summary>The first one of the tour.</summary>
    public LeaderboardDivisionConfigProto? GetDivisionConfig(int season, int tour) => divisions.FirstOrDefault(row => row.Season == season && row.Tour == tour);

    public List<LeaderboardDivisionConfigProto> GetDivisionsConfig(int season, int tour) =>
        [.. divisions.Where(row => row.Season == season && row.Tour == tour).OrderBy(row => row.Division)];

    /// <summary>The player's own, or the first one before he has any.</summary>
    public LeaderboardDivisionConfigProto? GetDivisionConfigForCurrentTour() =>
        GetActiveTour() is { } tour ? GetDivisionConfig(tour.Season, tour.Tour, tour.Division) ?? GetDivisionConfig(tour.Season, tour.Tour) : null;

    public LeaderboardDivisionConfigProto? GetDivisionConfigForCurrentTour(int division) =>
        GetActiveTour() is { } tour ? GetDivisionConfig(tour.Season, tour.Tour, division) : null;

    /// <summary>The player's choice for the running tour. He has one.</summary>
    public async Task JoinDivisionAsync(int division, CancellationToken token)
    {
        if (GetActiveTour() is not { } tour)
            throw new TroubleException("No tour is running.");
        leaderboardStatus.Value = await Server.Change(
            Server.calls.leaderboard.JoinDivisionAsync(
                new JoinDivisionRequest
                {
                    Season = tour.Season,
                    Tour = tour.Tour,
                    Division = division,
                },
                cancellationToken: token
            )
        );
    }

    /// <summary>The player has a card that may fight there.</summary>
    public bool IsFittingMinimumDivisionRequirements(int division) =>
        GetDivisionConfigForCurrentTour(division) is { } config
        && Metagame.inventory.cards.Value?.Exists(card => !card.IsLockedByDivisionRequirements(config)) == true;

    /// <summary>
    /// Above the lowest division, the one in which most of the deck's fighters count; the lowest when few count there. One fighter more or
    /// less decides nothing: then it is the higher one. None between tours, and when they are too weak for any.
    /// </summary>
    public LeaderboardDivisionConfigProto? FindBestDivision()
    {
        var fighters = (Metagame.inventory.deck.Value?.slots ?? [])
            .Where(slot => slot.config.SlotType == UnitType.Unit)
            .Select(slot => slot.GetCard())
            .OfType<Card>()
            .ToList();
        if (GetActiveTour() is not { } tour)
            return null;
        var rows = GetDivisionsConfig(tour.Season, tour.Tour);
        int most = rows.Skip(1).Select(CountIn).DefaultIfEmpty().Max();
        return rows.Skip(1).LastOrDefault(row => CountIn(row) >= most - 1 && CountMostIn(row)) ?? rows.Take(1).FirstOrDefault(CountMostIn);

        bool CountMostIn(LeaderboardDivisionConfigProto row) => CountIn(row) * 2 > fighters.Count;

        int CountIn(LeaderboardDivisionConfigProto row) => fighters.Count(card => !card.IsLockedByDivisionRequirements(row));
    }

    /// <summary>How the leaderboard looks this season.</summary>
    public LeaderboardsConfig.LeaderboardConfig GetNearestLeaderboardTessformConfig()
    {
        var tour =
            FindTour(LeaderboardSeasonStatus.Active)
            ?? FindTour(LeaderboardSeasonStatus.Upcoming)
            ?? leaderboardStatus.Value?.Tours.LastOrDefault(tour => tour.Status == LeaderboardSeasonStatus.Finished);
        return LeaderboardsConfig.instance.GetLeaderboardSeasonConfig(tour?.Season ?? 0);
    }

    LeaderboardTourInfo? FindTour(LeaderboardSeasonStatus status) => leaderboardStatus.Value?.Tours.FirstOrDefault(tour => tour.Status == status);
}
