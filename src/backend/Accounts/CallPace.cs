namespace Backend.Accounts;

/// <summary>
/// How much a player asks of a server that others need too. Games stay far below; whoever asks faster waits, and whoever goes on all
/// the same is cut off.
/// </summary>
internal sealed class CallPace
{
    const double AtOnce = 200,
        PerSecond = 20,
        MostBehind = 100;

    // A game has up to six. Those of a line that has broken are still there when he comes again.
    const int MostStreams = 12,
        MostConnections = 24;

    readonly Lock gate = new();
    double left = AtOnce;
    long last;
    int streams,
        connections;

    /// <returns>How long the call has to wait; null when he doesn't listen.</returns>
    public TimeSpan? Take(TimeProvider clock)
    {
        lock (gate)
        {
            long now = clock.GetTimestamp();
            left = last == 0 ? AtOnce : Math.Min(AtOnce, left + clock.GetElapsedTime(last, now).TotalSeconds * PerSecond);
            last = now;
            if (left < -MostBehind)
                return null;
            left--;
            return left < 0 ? TimeSpan.FromSeconds(-left / PerSecond) : TimeSpan.Zero;
        }
    }

    public bool TryOpenStream() => TryTake(ref streams, MostStreams);

    public void CloseStream() => Interlocked.Decrement(ref streams);

    public bool TryOpenConnection() => TryTake(ref connections, MostConnections);

    public void CloseConnection() => Interlocked.Decrement(ref connections);

    static bool TryTake(ref int taken, int most)
    {
        if (Interlocked.Increment(ref taken) <= most)
            return true;
        Interlocked.Decrement(ref taken);
        return false;
    }
}
