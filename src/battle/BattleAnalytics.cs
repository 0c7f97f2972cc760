using Loam.Analytics;
using Loam.ECS;

namespace Orrery;

/// <summary>What battles report about themselves.</summary>
public static class BattleAnalytics
{
    /// <param name="reportKey">The reasons' numbers, joined by "|".</param>
    public static void Complain(string reportKey) => Analytics.AddEvent(Data.Default.SetName("battle_report")
        .AddData("match_id", Worlds.currentWorld?.GetState<OrreryState>()?.matchingParameters?.Match.MatchId ?? 0)
        .AddData("report_reason", reportKey));
}
