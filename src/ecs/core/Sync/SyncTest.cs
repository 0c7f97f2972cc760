namespace Loam.ECS;

/// <summary>
/// Finds simulated data that a rollback doesn't restore. After every tick the world goes back by some ticks, simulates them again and compares the
/// results, including the values of components. Much slower than a normal battle, so only for tests: <c>world.syncTest = new SyncTest(ticks: 8);</c>
/// </summary>
/// <param name="ticks">How many ticks to go back.</param>
/// <param name="makeState">Needed if the world has its own type of state.</param>
public sealed class SyncTest(int ticks, Func<State>? makeState = null)
{
    readonly Queue<State> before = new();
    readonly Stack<State> free = new();
    Tick expected;

    /// <summary>Whether old ticks are being simulated again.</summary>
    public bool isRunning { get; private set; }

    /// <summary>Number of comparisons.</summary>
    public int comparisons { get; private set; }

    internal void BeginTick(State state)
    {
        // A late call has caused a rollback, so the stored states are no longer valid.
        if (state.tick != expected)
            while (before.TryDequeue(out var old))
                free.Push(old);
        before.Enqueue(CopyOf(state));
        expected = state.tick + 1;
    }

    /// <exception cref="SyncTestException">The second run had a different result.</exception>
    internal void EndTick(World world)
    {
        if (before.Count < ticks)
            return;
        var straight = CopyOf(world.currentState!);
        var source = before.Dequeue();
        isRunning = true;
        try
        {
            world.Restore(source);
            world.Resimulate(straight.tick);
        }
        finally
        {
            isRunning = false;
        }
        comparisons++;
        if (StateComparison.FindDifference(straight, world.currentState!) is { } difference)
            throw new SyncTestException(source.tick, straight.tick, difference);
        free.Push(source);
        free.Push(straight);
    }

    State CopyOf(State state)
    {
        if (!free.TryPop(out var copy))
            copy = makeState?.Invoke() ?? new State();
        copy.CopyFrom(state);
        return copy;
    }
}

public sealed class SyncTestException(Tick from, Tick to, string difference)
    : Exception($"Ticks {from} to {to} end differently when they are simulated again: {difference}.");
