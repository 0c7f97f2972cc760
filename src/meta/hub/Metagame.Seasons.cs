using Google.Protobuf.WellKnownTypes;

namespace Orrery.Meta;

// The configuration knows the current seasons and the next ones. A game that runs on needs those after them too.
public static partial class Metagame
{
    static readonly Refetch seasonWatch = new(FetchSeasons);

    /// <summary>When the first season ends that ran when the configuration was fetched.</summary>
    static DateTime seasonsEnd;

    static async Task FetchSeasons()
    {
        var asked = Server.now;
        await BootloadableConfigs.Update();
        rewards.Forget();
        shop.Restock();
        await quests.UpdateFromServerAsync(seasonChanged: true);
        leaderboards.OnConfigsChanged();
        // What has ended may have paid.
        SetOutdated();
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
