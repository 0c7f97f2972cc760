using Google.Protobuf.WellKnownTypes;

namespace Orrery.Meta;

// The configuration only holds the current and next seasons, so a game that keeps running must fetch it again.
public static partial class Metagame
{
    static readonly Refetch seasonFetch = new(FetchSeasons);

    /// <summary>The next end of a season, as of the configuration's last fetch.</summary>
    static DateTime seasonsEnd;

    static async Task FetchSeasons()
    {
        var asked = Server.now;
        await BootloadableConfigs.Update();
        rewards.ClearCache();
        shop.LoadOffers();
        await quests.UpdateFromServerAsync(seasonChanged: true);
        leaderboards.OnConfigsChanged();
        // Finished seasons may have paid rewards.
        RefetchHoldings();
        seasonsEnd = FindSeasonsEnd(asked);
    }

    static DateTime FindSeasonsEnd(DateTime now)
    {
        var boards = ServerConfigs.quests;
        IEnumerable<Timestamp> ends =
        [
            .. boards?.BattlePassTours.Select(tour => tour.EndDate) ?? [],
            .. boards?.MarathonSeasons.Select(season => season.EndDate) ?? [],
            .. boards?.BountyBoardSeasons.Select(season => season.EndDate) ?? [],
            .. ServerConfigs.leaderboard?.Tours.Select(tour => tour.EndDate) ?? [],
        ];
        return ends.Select(end => end.ToDateTime()).Where(end => end > now).DefaultIfEmpty(DateTime.MaxValue).Min();
    }
}
