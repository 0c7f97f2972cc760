using Loam.ECS.StatesHistory;

namespace Loam.ECS;

/// <summary>Keeps the calls of a battle and copies of its recent states.</summary>
public interface IStatesHistoryModuleBase
{
    /// <summary>How many ticks the kept states reach back at most.</summary>
    Tick GetCacheSize();

    /// <summary>How many ticks ahead a call of this peer is scheduled.</summary>
    uint GetEventForwardTick();
    void SetEventRunner(IEventRunner? runner);
    void AddEvent(in HistoryEvent historyEvent);
    void CancelEvent(in HistoryEvent historyEvent);
    void RunEvent(in HistoryEvent historyEvent);

    /// <summary>Forgets states after this tick, because they are about to be simulated again.</summary>
    void InvalidateEntriesAfterTick(Tick tick);

    /// <summary>The newest kept state at or before the tick, as it was before that tick's calls; or none.</summary>
    State? GetStateBeforeTick(Tick tick);
    State? GetOldestState();
    State? GetLatestState();

    /// <summary>Called by the world when a tick begins: keeps the state when it is its turn, then runs the tick's calls.</summary>
    void PlayEventsForTickPre(Tick tick);
    void PlayEventsForTickPost(Tick tick);

    /// <summary>The state's hash at a tick, as some peer reports it.</summary>
    void SetSyncHash(int orderId, Tick tick, int hash);
}
