using Cindermoor.Interop;
using Loam.ECS;

namespace Orrery;

// What the simulation below asks for.
public sealed partial class Battle
{
    /// <summary>Hears what the players have done so far. The session with the battle server listens.</summary>
    public static event Action<BattleStatistics>? onStatistics;

    /// <summary>The map has a message for this player: a key or a text, and its seconds, 0 for until it is taken away.</summary>
    public static event Action<string, float>? onMessage;

    /// <summary>The map takes its messages away.</summary>
    public static event Action? onMessagesHidden;

    readonly HashSet<(Tick tick, string? text)> told = [];

    BattleType IBattleHost.type => parameters.type;
    long IBattleHost.replayDurationInTicks => parameters.replayDurationInTicks;

    void IBattleHost.ReportStatistics(BattleStatistics statistics) => onStatistics?.Invoke(statistics);

    void IBattleHost.ShowMessage(Tick tick, string text, float seconds)
    {
        // Between frames: a screen that fails must not keep the tick from ending as it does for others.
        if (told.Add((tick, text)))
            Engine.current.frame.Post(() => onMessage?.Invoke(text, seconds));
    }

    void IBattleHost.HideMessages(Tick tick)
    {
        if (told.Add((tick, null)))
            Engine.current.frame.Post(() => onMessagesHidden?.Invoke());
    }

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
