using Cindermoor.Interop;
using Loam.ECS;

namespace Orrery;

// What the simulation below asks for.
public sealed partial class Battle
{
    /// <summary>Hears what the players have done so far. The session with the battle server listens.</summary>
    public static event Action<BattleStatistics>? onStatistics;

    BattleType IBattleHost.type => parameters.type;
    long IBattleHost.replayDurationInTicks => parameters.replayDurationInTicks;

    void IBattleHost.ReportStatistics(BattleStatistics statistics) => onStatistics?.Invoke(statistics);

    void IBattleHost.Restart(int mapId, string customMap)
    {
        var next = parameters;
        next.selectedMapIds = [mapId];
        next.customMap = customMap;
        // Between frames: a tick cannot take its own world down.
        Engine.current.frame.Post(() =>
        {
            Worlds.currentWorld.Pause();
            Unload(() => CreateAndLoad(next));
        });
    }
}
