namespace Client.Tests;

/// <summary>The server's time, moved along with the game's.</summary>
sealed class GameClock : TimeProvider
{
    readonly List<Timer> timers = [];
    DateTimeOffset now = new(2026, 1, 7, 12, 0, 0, TimeSpan.Zero);

    public override DateTimeOffset GetUtcNow()
    {
        lock (timers)
            return now;
    }

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
    {
        var timer = new Timer(this, () => callback(state));
        timer.Change(dueTime, period);
        lock (timers)
            timers.Add(timer);
        if (dueTime == TimeSpan.Zero)
            Advance(0);
        return timer;
    }

    public void Advance(float seconds)
    {
        Timer[] due;
        lock (timers)
        {
            now += TimeSpan.FromSeconds(seconds);
            due = [.. timers.Where(timer => timer.Ring(now))];
        }
        foreach (var timer in due)
            timer.callback();
    }

    sealed class Timer(GameClock clock, Action callback) : ITimer
    {
        DateTimeOffset next;
        TimeSpan period;

        public Action callback { get; } = callback;

        public bool Change(TimeSpan dueTime, TimeSpan newPeriod)
        {
            lock (clock.timers)
                (next, period) = (dueTime < TimeSpan.Zero ? DateTimeOffset.MaxValue : clock.now + dueTime, newPeriod);
            return true;
        }

        public bool Ring(DateTimeOffset now)
        {
            if (now < next)
                return false;
            next = period > TimeSpan.Zero ? now + period : DateTimeOffset.MaxValue;
            return true;
        }

        public void Dispose()
        {
            lock (clock.timers)
                clock.timers.Remove(this);
        }

        public ValueTask DisposeAsync()
        {
            Dispose();
            return default;
        }
    }
}
