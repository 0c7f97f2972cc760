namespace Backend.Tests;

/// <summary>Stands still on a Wednesday in the first week of a season until a test moves it.</summary>
internal sealed class ManualClock : TimeProvider
{
    long ticks = new DateTime(2026, 1, 7, 12, 0, 0, DateTimeKind.Utc).Ticks;

    public override DateTimeOffset GetUtcNow() => new(Interlocked.Read(ref ticks), TimeSpan.Zero);

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    public override long GetTimestamp() => Interlocked.Read(ref ticks);

    public void Advance(TimeSpan by) => Interlocked.Add(ref ticks, by.Ticks);
}
