using Google.Protobuf.WellKnownTypes;
using Orrery.App;

namespace Orrery.Meta;

// The configuration knows the current seasons and the next ones. A game that runs on needs those after them too.
public static partial class Metagame
{
    static readonly Refetch seasonWatch = new(FetchSeasons);

    /// <summary>When the first of the current seasons ends.</summary>
    static DateTime seasonsEnd;

    static async Task FetchSeasons()
    {
        await BootloadableConfigs.Update();
        rewards.Forget();
        shop.Restock();
        await quests.UpdateFromServerAsync(seasonChanged: true);
        leaderboards.OnConfigsChanged();
        seasonsEnd = FindSeasonsEnd();
    }

    static DateTime FindSeasonsEnd()
    {
        var (boards, now) = (ServerConfigs.quests, Server.now);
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
