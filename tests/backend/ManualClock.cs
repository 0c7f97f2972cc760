namespace Backend.Tests;

/// <summary>Stands still on a Wednesday in the first week of a season until a test moves it.</summary>
internal sealed class ManualClock : TimeProvider
{
    long ticks = new DateTime(2026, 1, 7, 12, 0, 0, DateTimeKind.Utc).Ticks;
    long passed;

    public override DateTimeOffset GetUtcNow() => new(Interlocked.Read(ref ticks), TimeSpan.Zero);

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    public override long GetTimestamp() => Interlocked.Read(ref passed);

    public void Advance(TimeSpan by)
    {
        Interlocked.Add(ref passed, by.Ticks);
        Set(by);
    }

    /// <summary>Somebody corrects the machine's clock: no time passes.</summary>
    public void Set(TimeSpan by) => Interlocked.Add(ref ticks, by.Ticks);
}
