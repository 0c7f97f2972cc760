namespace Loam.ECS;

/// <summary>Stores the calls of a battle and copies of its recent states.</summary>
public interface IStatesHistoryModuleBase
{
    /// <summary>Number of ticks after which a tick's data is removed.</summary>
    Tick GetCacheSize();

    /// <summary>How many ticks ahead a call of this peer is scheduled.</summary>
    uint GetEventForwardTick();

    /// <summary>How many ticks a call from another peer is delayed.</summary>
    uint GetEventForwardReceiveTick();

    /// <summary>Call them before and after the calls of a frame are added.</summary>
    void BeginAddEvents();
    void EndAddEvents();

    void SetEventRunner(IEventRunner? runner);
    void AddEvent(in HistoryEvent historyEvent);
    void CancelEvent(in HistoryEvent historyEvent);

    /// <summary>Whether the same call was received before.</summary>
    bool HasEvent(in HistoryEvent historyEvent);
    void RunEvent(in HistoryEvent historyEvent);

    /// <summary>The oldest tick whose calls have changed since the last request, or <see cref="Tick.Invalid"/>.</summary>
    Tick GetAndResetOldestTick();

    /// <summary>Removes the states after this tick, because they will be simulated again.</summary>
    void InvalidateEntriesAfterTick(Tick tick);

    /// <summary>The latest stored state at or before the tick, from before that tick's calls; null if there is none. Copy from it, but don't keep it.</summary>
    State? GetStateBeforeTick(Tick tick);
    State? GetOldestState();
    State? GetLatestState();

    /// <summary>Appends all stored states.</summary>
    void GetEntries(ICollection<State> states);

    /// <summary>Called by the world when a tick starts. Stores the state if it is due, then runs the tick's calls.</summary>
    void PlayEventsForTickPre(Tick tick);
    void PlayEventsForTickPost(Tick tick);

    /// <summary>Receives the state's hash at a tick from a peer.</summary>
    void SetSyncHash(int orderId, Tick tick, int hash);

    /// <summary>The next tick whose state can't change any more on this peer, with its hash. False if there is none to report.</summary>
    bool TryTakeSettledHash(out Tick tick, out int hash);

    /// <summary>The number of peers that report hashes.</summary>
    void SetPlayersCount(int count);

    /// <summary>Stops comparing hashes, because from now on this battle may differ from that of the other peers.</summary>
    void StopComparing();
}
