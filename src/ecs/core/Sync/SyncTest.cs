namespace Loam.ECS;

/// <summary>
/// Finds simulated data that does not follow a rollback. After every tick the world goes back some ticks, simulates them
/// again and compares the outcome, values of components included. Much slower than playing, so for tests only:
/// <c>world.syncTest = new SyncTest(ticks: 8);</c>
/// </summary>
/// <param name="ticks">How far to go back.</param>
/// <param name="makeState">Needed when the world's state has a type of its own.</param>
public sealed class SyncTest(int ticks, Func<State>? makeState = null)
{
    readonly Queue<State> before = new();
    readonly Stack<State> free = new();
    Tick expected;

    /// <summary>Old ticks are being simulated again right now.</summary>
    public bool isRunning { get; private set; }

    /// <summary>How often the outcome was compared.</summary>
    public int comparisons { get; private set; }

    internal void BeginTick(State state)
    {
        // A late call has caused a rollback, so the stored states don't fit any more.
        if (state.tick != expected)
            while (before.TryDequeue(out var old))
                free.Push(old);
        before.Enqueue(CopyOf(state));
        expected = state.tick + 1;
    }

    /// <exception cref="SyncTestException">The second run ended differently.</exception>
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
            world.RunAgain(straight.tick);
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
