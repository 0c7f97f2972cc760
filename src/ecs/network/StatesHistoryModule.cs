using Hollin;

namespace Loam.ECS;

/// <summary>
/// The data for rollbacks: all calls of the battle by tick, and copies of recent states in a ring buffer. The state of a tick is stored before that tick's
/// calls run.
/// </summary>
public partial class StatesHistoryModule<TState> : IModuleBase, IModuleValidation, IStatesHistoryModuleBase, IContext, IUpdate
    where TState : State, new()
{
    readonly Dictionary<long, SortedList<long, HistoryEvent>> events = [];

    readonly StatesHistoryStorage<TState> statesHistory = new();
    readonly Func<Tick, uint> getSpacing;
    Tick oldestTick = Tick.Invalid;
    Tick lastSavedStateTick = Tick.Invalid;
    IEventRunner? eventRunner;
    bool isPrewarmed;

    /// <summary>Without stored states, late calls can't be applied.</summary>
    protected bool keepsStates { get; set; } = true;

    public StatesHistoryModule() => getSpacing = GetSpacing;

    public World world { get; set; } = null!;

    /// <summary>Number of stored states. Together with <see cref="GetTicksPerState"/> it sets how far back they reach.</summary>
    public virtual uint GetQueueCapacity() => 10;

    public virtual uint GetTicksPerState() => 100;

    /// <summary>
    /// Distance in ticks between stored states of this age, as a multiple of <see cref="GetTicksPerState"/>. Very late calls are rare, so a few old states
    /// are enough. It may only increase with the age, and only by whole factors.
    /// </summary>
    protected virtual uint GetSpacing(Tick age) => GetTicksPerState();

    /// <summary>How many ticks ahead this peer's calls are scheduled, so that they reach the others in time.</summary>
    public virtual uint GetTicksForInput() => 1;

    public virtual uint GetTicksForReceive() => 0;

    public virtual Tick GetCacheSize() => GetQueueCapacity() * GetTicksPerState() * 4;

    public uint GetEventForwardTick() => Math.Max(1, GetTicksForInput());

    public uint GetEventForwardReceiveTick() => GetTicksForReceive();

    public virtual bool CanBeAdded() => world.GetTickTime() > 0f;

    public virtual void OnConstruct() => world.SetStatesHistoryModule(this);

    public virtual void OnDeconstruct()
    {
        eventRunner = null;
        InvalidateValidStatesAfter(Tick.Invalid);
        statesHistory.DiscardAll();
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

    /// <summary>Adds the calls of a recorded battle.</summary>
    public void AddEvents(IEnumerable<HistoryEvent> recorded)
    {
        foreach (var historyEvent in recorded)
            AddEvent(historyEvent);
    }

    /// <summary>All calls of the battle so far, in the order in which they run.</summary>
    public IEnumerable<HistoryEvent> GetEvents() => events.OrderBy(static ofTick => ofTick.Key).SelectMany(static ofTick => ofTick.Value.Values);

    /// <summary>Removes a call. The battle is simulated again as if it had never arrived.</summary>
    public void CancelEvent(in HistoryEvent historyEvent)
    {
        Tick tick = Math.Max(1, historyEvent.tick.v);
        if (events.TryGetValue(tick, out var ofTick) && ofTick.Remove(historyEvent.sortKey))
            MarkChanged(tick);
    }

    public bool HasEvent(in HistoryEvent historyEvent) =>
        events.TryGetValue(Math.Max(1, historyEvent.tick.v), out var ofTick) && ofTick.ContainsKey(historyEvent.sortKey);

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
        if (keepsStates && tick > 0 && tick > lastSavedStateTick && spacing > 0 && tick % spacing == 0)
        {
            statesHistory.ThinOut(tick, getSpacing);
            while (statesHistory.TryTakeOldest(tick - keptTicks, out var leaving))
                ReleaseState(leaving);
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

    /// <summary>Lets all stored states grow to the size of the battle, so that storing one later allocates nothing.</summary>
    void Prewarm()
    {
        if (isPrewarmed || !keepsStates || world.currentState is not { } state)
            return;
        isPrewarmed = true;
        for (long age = 0; age <= keptTicks; age += GetTicksPerState())
            if (age % GetSpacing(age) == 0)
                statesHistory.Store(world, state, state.tick + 1);
        statesHistory.InvalidateAfter(state.tick);
    }

    long keptTicks => (long)GetQueueCapacity() * GetTicksPerState();

    void MarkChanged(Tick tick) => oldestTick = oldestTick == Tick.Invalid || tick < oldestTick ? tick : oldestTick;
}
