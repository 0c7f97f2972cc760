using Cindermoor.Interop;

namespace Orrery;

/// <summary>A match and every command in it: all that it takes to see it again. <see cref="Replays"/> keeps them.</summary>
/// <param name="picture">How it ended, as a PNG file; empty when there was nothing to see.</param>
/// <param name="lastTick">In which the match ended: commands may have come to an end long before.</param>
/// <param name="seconds">How long the fight took by its own clock; 0 when it had none.</param>
/// <param name="divisions">The limits of leaderboard divisions as they were then.</param>
public sealed record BattleReplay(
    MatchmakeResponse matchmakeResponse,
    IReadOnlyList<HistoryEvent> events,
    byte[] picture,
    long lastTick,
    float seconds,
    IReadOnlyDictionary<int, DivisionLimits?> divisions,
    int? winner = null
)
{
    /// <summary>How to start the battle that shows it.</summary>
    public BattleParameters CreateParameters() =>
        BattleParameters.Default with
        {
            type = BattleType.Replay,
            replayDurationInTicks = lastTick,
            replayMatchmakeResponse = matchmakeResponse,
            replayWinner = winner,
            replayDivisionRestrictionsToPlay = divisions,
            showUI = true,
            onLoaded = () => Worlds.currentWorld.GetModule<StatesHistoryModule>()!.AddEvents(events),
        };
}
