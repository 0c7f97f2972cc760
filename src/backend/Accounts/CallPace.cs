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

    const int MostStreams = 12;

    readonly Lock gate = new();
    double left = AtOnce;
    long last;
    int streams;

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

    public bool TryOpenStream()
    {
        if (Interlocked.Increment(ref streams) <= MostStreams)
            return true;
        CloseStream();
        return false;
    }

    public void CloseStream() => Interlocked.Decrement(ref streams);
}
