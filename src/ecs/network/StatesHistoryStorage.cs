namespace Loam.ECS.StatesHistory;

/// <summary>A ring of states. Each slot owns its state for good, so storing allocates nothing once the states have their size.</summary>
sealed class StatesHistoryStorage<TState>(int capacity) where TState : State, new()
{
    struct Entry
    {
        public bool isFilled;
        public TState state;

        public readonly Tick tick => isFilled ? state.tick : Tick.Invalid;
    }

    readonly Entry[] entries = NewEntries(capacity);
    int headPointer;

    /// <summary>The slot that is overwritten next.</summary>
    public bool TryGetNextToGo(out TState state)
    {
        state = entries[headPointer].state;
        return entries[headPointer].isFilled;
    }

    public void Store(World world, State source, Tick tick)
    {
        ref var entry = ref entries[headPointer];
        entry.state.CopyFrom(source);
        entry.state.Initialize(world, freeze: true, restore: false);
        entry.state.tick = tick;
        entry.isFilled = true;
        headPointer = (headPointer + 1) % entries.Length;
    }

    /// <summary>The newest state at or before the tick. The slot that is overwritten next does not count.</summary>
    public TState? FindBefore(Tick tick)
    {
        for (int i = 1; i < entries.Length; i++)
        {
            ref var entry = ref At(-i);
            if (!entry.isFilled)
                return null;
            if (entry.state.tick <= tick)
                return entry.state;
        }
        return null;
    }

    public void InvalidateAfter(Tick tick)
    {
        for (int i = 0; i < entries.Length && At(-1).tick > tick; i++)
        {
            headPointer = (headPointer + entries.Length - 1) % entries.Length;
            entries[headPointer].isFilled = false;
        }
    }

    public TState? Oldest() => entries.Where(static entry => entry.isFilled).MinBy(static entry => entry.state.tick.v).state;
    public TState? Latest() => entries.Where(static entry => entry.isFilled).MaxBy(static entry => entry.state.tick.v).state;

    public void Collect(ICollection<State> into)
    {
        foreach (ref var entry in entries.AsSpan())
            if (entry.isFilled)
                into.Add(entry.state);
    }

    public void Release()
    {
        foreach (ref var entry in entries.AsSpan())
        {
            entry.state.OnRecycle();
            entry.isFilled = false;
        }
    }

    ref Entry At(int fromHead) => ref entries[(headPointer + fromHead + entries.Length) % entries.Length];

    static Entry[] NewEntries(int capacity)
    {
        var entries = new Entry[capacity];
        foreach (ref var entry in entries.AsSpan())
            entry.state = new TState();
        return entries;
    }
}
