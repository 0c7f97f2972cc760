namespace Loam.ECS;

/// <summary>
/// Copies of recent states, the oldest first. Removed states are reused, so that storing one allocates nothing once all have reached their size.
/// </summary>
sealed class StatesHistoryStorage<TState>
    where TState : State, new()
{
    readonly List<TState> states = [];
    readonly Stack<TState> spare = [];

    public void Store(World world, State source, Tick tick)
    {
        var state = spare.TryPop(out var used) ? used : new TState();
        state.CopyFrom(source);
        state.Initialize(world, freeze: true, restore: false);
        state.tick = tick;
        states.Add(state);
    }

    /// <summary>Removes a state of this tick or an earlier one. The caller returns it with <see cref="Recycle"/>.</summary>
    public bool TryTakeOldest(Tick upTo, out TState state)
    {
        state = states.Count > 0 ? states[0] : null!;
        if (states.Count == 0 || state.tick > upTo)
            return false;
        states.RemoveAt(0);
        return true;
    }

    public void Recycle(TState state) => spare.Push(state);

    /// <param name="spacing">Returns a spacing for the age of a state in ticks. States whose tick isn't a multiple of it are removed.</param>
    public void ThinOut(Tick now, Func<Tick, uint> spacing)
    {
        int kept = 0;
        for (int i = 0; i < states.Count; i++)
            if (states[i].tick % spacing(now - states[i].tick) == 0)
                states[kept++] = states[i];
            else
                Recycle(states[i]);
        states.RemoveRange(kept, states.Count - kept);
    }

    /// <summary>The latest state at or before the tick.</summary>
    public TState? FindBefore(Tick tick)
    {
        int i = states.Count - 1;
        while (i >= 0 && states[i].tick > tick)
            i--;
        return i < 0 ? null : states[i];
    }

    public void InvalidateAfter(Tick tick)
    {
        for (int i = states.Count - 1; i >= 0 && states[i].tick > tick; i--)
        {
            Recycle(states[i]);
            states.RemoveAt(i);
        }
    }

    public TState? Oldest() => states.Count > 0 ? states[0] : null;

    public TState? Latest() => states.Count > 0 ? states[^1] : null;

    public void Collect(ICollection<State> into) => states.ForEach(into.Add);

    public void DiscardAll()
    {
        InvalidateAfter(Tick.Invalid);
        while (spare.TryPop(out var state))
            state.OnRecycle();
    }
}
