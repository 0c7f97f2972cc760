namespace Hollin;

/// <summary>
/// The game's time as a <see cref="TimeProvider"/>. Its timers run on the main thread just before the update phase, each at most once per frame.
/// </summary>
public sealed class FrameClock : TimeProvider
{
    readonly GameTime time;
    readonly bool isScaled;
    readonly List<Timer> timers = [],
        incoming = [];

    internal FrameClock(GameTime time, bool isScaled)
    {
        this.time = time;
        this.isScaled = isScaled;
    }

    public double now => isScaled ? time.now : time.unscaledNow;

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    public override long GetTimestamp() => (long)(now * TimeSpan.TicksPerSecond);

    public override DateTimeOffset GetUtcNow() => time.utcNow;

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
    {
        var timer = new Timer(this, callback, state);
        timer.Change(dueTime, period);
        return timer;
    }

    internal void Run()
    {
        lock (incoming)
        {
            timers.AddRange(incoming);
            incoming.Clear();
        }
        int left = 0;
        for (int i = 0; i < timers.Count; i++)
            if (timers[i] is var timer && timer.Run())
                timers[left++] = timer;
        timers.RemoveRange(left, timers.Count - left);
    }

    sealed class Timer(FrameClock clock, TimerCallback callback, object? state) : ITimer
    {
        double due = double.PositiveInfinity,
            period = double.PositiveInfinity;
        bool isListed;

        public bool Change(TimeSpan dueTime, TimeSpan newPeriod)
        {
            lock (clock.incoming)
            {
                due = clock.now + Seconds(dueTime);
                period = newPeriod == TimeSpan.Zero ? double.PositiveInfinity : Seconds(newPeriod);
                if (!isListed && due < double.PositiveInfinity)
                {
                    isListed = true;
                    clock.incoming.Add(this);
                }
            }
            return true;
        }

        /// <summary>Returns false when the timer has ended.</summary>
        public bool Run()
        {
            bool isDue;
            lock (clock.incoming)
            {
                isDue = clock.now >= due;
                if (isDue)
                    due = Math.Max(due + period, clock.now);
            }
            if (isDue)
            {
                try
                {
                    callback(state);
                }
                catch (Exception e)
                {
                    Log.Exception(e);
                }
            }
            lock (clock.incoming)
                return isListed = due < double.PositiveInfinity;
        }

        public void Dispose() => Change(Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);

        public ValueTask DisposeAsync()
        {
            Dispose();
            return ValueTask.CompletedTask;
        }

        static double Seconds(TimeSpan span) => span < TimeSpan.Zero ? double.PositiveInfinity : span.TotalSeconds;
    }
}
