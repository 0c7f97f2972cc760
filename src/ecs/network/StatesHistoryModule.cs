using Hollin;

namespace Loam.ECS.StatesHistory;

/// <summary>
/// The memory that rollbacks need: every call of the battle by tick, and a ring of copies of recent states. A state kept for
/// a tick is the one before that tick's calls.
/// </summary>
public partial class StatesHistoryModule<TState> : IModuleBase, IModuleValidation, IStatesHistoryModuleBase, IContext, IUpdate where TState : State, new()
{
    readonly Dictionary<long, SortedList<long, HistoryEvent>> events = [];

    StatesHistoryStorage<TState> statesHistory = null!;
    Tick oldestTick = Tick.Invalid;
    Tick lastSavedStateTick = Tick.Invalid;
    IEventRunner? eventRunner;
    bool isPrewarmed;

    public World world { get; set; } = null!;

    public virtual uint GetQueueCapacity() => 10;
    public virtual uint GetTicksPerState() => 100;

    /// <summary>How many ticks ahead this peer's calls are scheduled, so that they reach the others in time.</summary>
    public virtual uint GetTicksForInput() => 1;
    public virtual uint GetTicksForReceive() => 0;
    public virtual Tick GetCacheSize() => GetQueueCapacity() * GetTicksPerState() * 4;

    public uint GetEventForwardTick() => Math.Max(1, GetTicksForInput());
    public uint GetEventForwardReceiveTick() => GetTicksForReceive();

    public virtual bool CanBeAdded() => world.GetTickTime() > 0f;

    public virtual void OnConstruct()
    {
        statesHistory = new StatesHistoryStorage<TState>((int)GetQueueCapacity());
        world.SetStatesHistoryModule(this);
    }

    public virtual void OnDeconstruct()
    {
        eventRunner = null;
        statesHistory.Release();
        ReleaseValidStates();
        events.Clear();
        hashes.Clear();
        world.SetStatesHistoryModule(null);
    }

    public void SetEventRunner(IEventRunner? runner) => eventRunner = runner;
    public void RunEvent(in HistoryEvent historyEvent) => eventRunner?.RunEvent(historyEvent);
    public virtual void BeginAddEvents() { }
    public virtual void EndAddEvents() { }

    public void AddEvent(in HistoryEvent historyEvent)
    {
        var added = historyEvent;
        added.tick = Math.Max(1, added.tick.v);
        if (!events.TryGetValue(added.tick, out var ofTick))
            events.Add(added.tick, ofTick = new SortedList<long, HistoryEvent>(2));
        if (!ofTick.TryAdd(added.sortKey, added))
        {
            Log.Warning($"Duplicate event: {added}. Skip.");
            return;
        }
        Prewarm();
        MarkChanged(added.tick);
    }

    /// <summary>Takes over the calls of a recorded battle.</summary>
    public void AddEvents(IEnumerable<HistoryEvent> recorded)
    {
        foreach (var historyEvent in recorded)
            AddEvent(historyEvent);
    }

    /// <summary>The battle is simulated as if the call had never come.</summary>
    public void CancelEvent(in HistoryEvent historyEvent)
    {
        Tick tick = Math.Max(1, historyEvent.tick.v);
        if (events.TryGetValue(tick, out var ofTick) && ofTick.Remove(historyEvent.sortKey))
            MarkChanged(tick);
    }

    public Tick GetAndResetOldestTick()
    {
        var oldest = oldestTick;
        oldestTick = Tick.Invalid;
        return oldest;
    }

    public virtual void InvalidateEntriesAfterTick(Tick tick)
    {
        statesHistory.InvalidateAfter(tick);
        InvalidateValidStatesAfter(tick);
        lastSavedStateTick = tick;
    }

    State? IStatesHistoryModuleBase.GetStateBeforeTick(Tick tick) => GetStateBeforeTick(tick);

    /// <inheritdoc cref="IStatesHistoryModuleBase.GetStateBeforeTick"/>
    public virtual TState? GetStateBeforeTick(Tick tick)
    {
        Prewarm();
        return statesHistory.FindBefore(tick) ?? FindValidStateBefore(tick);
    }

    public State? GetOldestState() => statesHistory.Oldest();
    public State? GetLatestState() => statesHistory.Latest();

    public virtual void GetEntries(ICollection<State> states)
    {
        statesHistory.Collect(states);
        for (int i = 0; i < validStatesStorage.Count; i++)
            states.Add(validStatesStorage.GetValueAtIndex(i));
    }

    public virtual void PlayEventsForTickPre(Tick tick)
    {
        uint spacing = GetTicksPerState();
        if (tick > 0 && tick > lastSavedStateTick && spacing > 0 && tick % spacing == 0)
        {
            LetOldestGo();
            statesHistory.Store(world, world.currentState!, tick);
            lastSavedStateTick = tick;
        }
        if (events.TryGetValue(tick, out var ofTick))
            for (int i = 0; i < ofTick.Count; i++)
                RunEvent(ofTick.GetValueAtIndex(i));
        CheckHash(tick);
    }

    public virtual void PlayEventsForTickPost(Tick tick) { }

    void IUpdate.Update(in float deltaTime) => Prewarm();

    /// <summary>Lets every kept state grow to the battle's size, so that storing one later allocates nothing.</summary>
    void Prewarm()
    {
        if (isPrewarmed || world.currentState is not { } state)
            return;
        isPrewarmed = true;
        for (uint i = 0; i < GetQueueCapacity(); i++)
            statesHistory.Store(world, state, state.tick + 1);
        statesHistory.InvalidateAfter(state.tick);
    }

    void MarkChanged(Tick tick) => oldestTick = oldestTick == Tick.Invalid || tick < oldestTick ? tick : oldestTick;
}
