using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.Console;

/// <summary>Requests tours and their rewards.</summary>
public sealed class LeaderboardCommands : ConsoleModule
{
    public override string Alias => "lb";

    [ConsoleCommand("Get leaderboard. <season>, <tour>, <division>, <page=1>", Alias = "l"), QuickLink("LB/leaderboard")]
    public static async Task<string> GetLeaderboard(int season, int tour, int division, int page = 1) =>
        $"{(await Metagame.leaderboards.GetLeaderboardAsync(season, tour, division, page, default)).Rows.Count} rows";

    [ConsoleCommand("Get leaderboards status", Alias = "s"), QuickLink("LB/status")]
    public static async Task<string> GetLeaderboardStatus()
    {
        await Metagame.leaderboards.UpdateLeaderboardStatus();
        return string.Join(
            '\n',
            (Metagame.leaderboards.leaderboardStatus.Value?.Tours ?? []).Select(static tour =>
                $"season {tour.Season}, tour {tour.Tour}, division {tour.Division}: {tour.Status}, {tour.Score} points"
            )
        );
    }

    [ConsoleCommand("Get leaderboard position for season + division. <season>, <tour>, <division>", Alias = "p"), QuickLink("LB/position")]
    public static async Task<string> GetLeaderboardPosition(int season, int tour, int division) =>
        (await Metagame.leaderboards.GetLeaderboardPositionAsync(season, tour, division, default)).MyRow is { } row ? $"Place {row.Position}" : "No place";

    [ConsoleCommand("Get leaderboard rewards for season. <season> <tour>", Alias = "r"), QuickLink("LB/rewards")]
    public static async Task<string> GetLeaderboardRewards(int season, int tour) =>
        $"{(await Metagame.leaderboards.CollectLeaderboardRewardsAsync(season, tour, default)).Rewards.Count} rewards";

    [ConsoleCommand("Update leaderboard status", Alias = "u"), QuickLink("LB/update")]
    public static Task UpdateLeaderboardStatus() => Metagame.leaderboards.UpdateLeaderboardStatus();
}
