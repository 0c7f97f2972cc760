using Cindermoor.Interop;
using Loam.Analytics;
using Orrery.App;

namespace Orrery;

/// <summary>The analytics events of battles. The collector expects these names, in this order.</summary>
public static class BattleAnalytics
{
    const string matchCount = "MatchmakingBattlesCount";

    static readonly int[] milestones = [1, 10, 100, 200, 300, 500];

    /// <summary>Whether the current battle reports events. Complaints are always reported.</summary>
    public static bool enable { get; internal set; }

    static MatchInfo match => Worlds.currentWorld.GetState<OrreryState>().matchingParameters!.Match;

    public static void OnBattleStart(Battle battle)
    {
        if (!enable)
            return;
        Analytics.AddEvent(
            Data.Default.SetName("client_battle_start")
                .AddData("id", match.MatchId)
                .AddData("map_id", match.MapId)
                .AddData("battle_player_number", Engine.current.preferences.GetInt(Constants.PREF_TEMP_BATTLE_PLAYER_NUMBER))
                .AddData("ai_complexity", (int)BotsFeature.GetComplexity(battle.parameters.predictedAiComplexity))
                .AddData("cards", Cards())
                .AddData("bot_count", match.MatchWithBot ? 1 : 0)
                .AddData("mode", GetGameModeString(match.GameMode))
                .AddData("p2p", Worlds.currentWorld.GetModule<NetworkModule>()!.IsP2PUsed())
                .AddData("IEEE", World.GetIEEEFloat())
        );
        if (battle.parameters.type == BattleType.Matchmaking)
            CountMatch();
    }

    /// <param name="winner">The empty entity for a draw.</param>
    public static void OnBattleFinish(Entity winner)
    {
        if (!enable)
            return;
        var world = Worlds.currentWorld;
        var (network, fps) = (world.GetModule<NetworkModule>()!, world.GetModule<FPSModule>());
        var own = world.GetFeature<PlayersFeature>()!.GetPlayerEntityByProfileId(Battle.account.profile.Id);
        bool isLimited = world.settings.frameFixType == FrameFixBehaviour.AsyncOverMillisecondsPerFrame;
        var data = Data
            .Default.SetName("client_battle_end")
            .AddData("id", match.MatchId)
            .AddData("map_id", match.MapId)
            .AddData(
                "result",
                !winner.IsAlive() ? "draw"
                    : winner == own ? "winner"
                    : "defeat"
            )
            .AddData("cards", Cards())
            .AddData("actions", own.Read<PlayerStats>().actionsCount)
            .AddData("bot_count", match.MatchWithBot ? 1 : 0)
            .AddData("fps_avg", fps?.fpsAvg ?? -1)
            .AddData("fps_mean", fps?.fpsMean ?? -1)
            .AddData("fps_min", fps?.fpsMin ?? -1)
            .AddData("fps_max", fps?.fpsMax ?? -1)
            .AddData("fps_target", fps?.targetFps ?? -1)
            .AddData("ping_avg", Math.Round(network.pingStorage.avg * 1000.0))
            .AddData("ping_mean", Math.Round(network.pingStorage.mean * 1000.0))
            .AddData("ping_min", Milliseconds(network.pingStorage.min))
            .AddData("ping_max", Milliseconds(network.pingStorage.max))
            .AddData("got_desync", Battle.current is { } battle && battle.lastTickValid < battle.lastTickDesynced)
            .AddData("has_any_desync", Battle.current is { } same && same.lastTickDesynced > Tick.Invalid)
            .AddData("rollback_amount", network.totalRollbacksCount);
        data = AddStatistics(data, "rollback_size", network.rollbackStatStorage, isRounded: true)
            .AddData("max_rollback_ms", isLimited ? world.settings.frameFixValue : 0);
        data = AddStatistics(data, "simulation_limit", network.simulationFramesAmountStorage, isRounded: true);
        data = AddStatistics(data, "simulation_frame_ms", network.simulationFramesTimeStorage, isRounded: false, factor: 1000.0);
        Analytics.AddEvent(
            data.AddData("dynamic_resolution", App.App.settings.Get<Settings.Graphics>().dynamicResolution)
                .AddData("tick_time", world.GetTickTime())
                .AddData("battle_server", network.battleSession?.uri?.AbsoluteUri ?? "")
                .AddData("connection_died", network.battleSession?.connectionDied ?? false)
                .AddData("mode", GetGameModeString(match.GameMode))
                .AddData("match_duration", (Session.current.GetServerTime() - match.Timestamp.ToDateTime()).Seconds)
                .AddData("p2p", network.IsP2PUsed())
        );
    }

    public static void OnP2PDisconnected()
    {
        if (enable)
            Analytics.AddEvent(
                Data.Default.SetName("client_p2p_disconnected")
                    .AddData("id", match.MatchId)
                    .AddData("map_id", match.MapId)
                    .AddData("tick", Worlds.currentWorld.GetCurrentTick().v)
            );
    }

    /// <param name="reportKey">The reasons' numbers, joined by "|".</param>
    public static void Complain(string reportKey) =>
        Analytics.AddEvent(
            Data.Default.SetName("battle_report")
                .AddData("match_id", Worlds.currentWorld?.GetState<OrreryState>()?.matchingParameters?.Match.MatchId ?? 0)
                .AddData("report_reason", reportKey)
        );

    public static string GetGameModeString(GameMode mode) => mode == GameMode.Default ? "ranked" : mode.ToString().ToLowerInvariant();

    static void CountMatch()
    {
        var preferences = Engine.current.preferences;
        int count = preferences.GetInt(matchCount) + 1;
        preferences.Set(matchCount, count);
        preferences.Save().Forget();
        if (Array.IndexOf(milestones, count) >= 0)
            Analytics.AddEvent($"battles_{count}");
    }

    static string Cards()
    {
        var own = match.Players.FirstOrDefault(static player => player.Slot != MatchPlayerSlot.Spectator && player.Profile.Id == Battle.account.profile.Id);
        return string.Join('|', own?.Units.Select(static unit => unit.UnitId) ?? []);
    }

    // Before the first sample, the least and greatest ping are infinite.
    static double Milliseconds(double seconds) => double.IsFinite(seconds) ? Math.Round(seconds * 1000.0) : 0.0;

    static Data AddStatistics(Data data, string name, StatStorage samples, bool isRounded, double factor = 1.0)
    {
        var (min, max) = samples.min > samples.max ? (0.0, 0.0) : (samples.min * factor, samples.max * factor);
        return data.AddData($"{name}_avg", samples.avg * factor)
            .AddData($"{name}_mean", samples.mean * factor)
            .AddData($"{name}_min", isRounded ? Math.Round(min) : min)
            .AddData($"{name}_max", isRounded ? Math.Round(max) : max);
    }
}
