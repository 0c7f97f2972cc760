using Cindermoor.Interop;
using Loam.ECS;
using Loam.ECS.StatesHistory;

namespace Orrery;

/// <summary>A match and every command in it: all that it takes to see it again. <see cref="Replays"/> keeps them.</summary>
/// <param name="picture">How it ended, as a PNG file; empty when there was nothing to see.</param>
/// <param name="divisions">The limits of leaderboard divisions as they were then.</param>
public sealed record BattleReplay(
    MatchmakeResponse matchmakeResponse,
    IReadOnlyList<HistoryEvent> events,
    byte[] picture,
    IReadOnlyDictionary<int, DivisionLimits?> divisions
)
{
    /// <summary>The tick of the last command.</summary>
    public long lastTick { get; } = events.Select(static call => call.tick.v).DefaultIfEmpty().Max();

    /// <summary>How to start the battle that shows it.</summary>
    public BattleParameters CreateParameters() =>
        BattleParameters.Default with
        {
            type = BattleType.Replay,
            replayDurationInTicks = lastTick,
            replayMatchmakeResponse = matchmakeResponse,
            replayDivisionRestrictionsToPlay = divisions,
            showUI = true,
            onLoaded = () => Worlds.currentWorld.GetModule<StatesHistoryModule>()!.AddEvents(events),
        };
}
