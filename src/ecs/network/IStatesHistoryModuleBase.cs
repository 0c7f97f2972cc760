namespace Loam.ECS;

/// <summary>Keeps the calls of a battle and copies of its recent states.</summary>
public interface IStatesHistoryModuleBase
{
    /// <summary>How many ticks may pass before what belongs to a tick is forgotten.</summary>
    Tick GetCacheSize();

    /// <summary>How many ticks ahead a call of this peer is scheduled.</summary>
    uint GetEventForwardTick();

    /// <summary>How many ticks a call from another peer is put off.</summary>
    uint GetEventForwardReceiveTick();

    /// <summary>Before and after the calls of one frame are added.</summary>
    void BeginAddEvents();
    void EndAddEvents();

    void SetEventRunner(IEventRunner? runner);
    void AddEvent(in HistoryEvent historyEvent);
    void CancelEvent(in HistoryEvent historyEvent);

    /// <summary>The same call has arrived before.</summary>
    bool HasEvent(in HistoryEvent historyEvent);
    void RunEvent(in HistoryEvent historyEvent);

    /// <summary>The oldest tick whose calls have changed since the last question, or <see cref="Tick.Invalid"/>.</summary>
    Tick GetAndResetOldestTick();

    /// <summary>Forgets states after this tick, because they are about to be simulated again.</summary>
    void InvalidateEntriesAfterTick(Tick tick);

    /// <summary>The newest kept state at or before the tick, as it was before that tick's calls; or none. Copy from it, don't keep it.</summary>
    State? GetStateBeforeTick(Tick tick);
    State? GetOldestState();
    State? GetLatestState();

    /// <summary>Appends all kept states.</summary>
    void GetEntries(ICollection<State> states);

    /// <summary>Called by the world when a tick begins: keeps the state when it is its turn, then runs the tick's calls.</summary>
    void PlayEventsForTickPre(Tick tick);
    void PlayEventsForTickPost(Tick tick);

    /// <summary>The state's hash at a tick, as some peer reports it.</summary>
    void SetSyncHash(int orderId, Tick tick, int hash);

    /// <summary>The next tick whose state can no longer change here, with its hash; false when there is none to report.</summary>
    bool TryTakeSettledHash(out Tick tick, out int hash);

    /// <summary>How many peers report hashes.</summary>
    void SetPlayersCount(int count);

    /// <summary>From now on this battle may differ from the other peers'.</summary>
    void StopComparing();
}
