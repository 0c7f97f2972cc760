namespace Loam.ECS;

/// <summary>The latest round-trip times in ascending order, and their average without the extremes.</summary>
/// <param name="medianSize">Number of values in the middle that are averaged.</param>
public sealed class PingStorage(int storageSize, int medianSize)
{
    readonly List<double> storedPings = [];

    /// <summary>In seconds.</summary>
    public double avg { get; private set; }

    /// <summary>The median in seconds; 0 before the first value.</summary>
    public double mean => storedPings.Count > 0 ? storedPings[storedPings.Count / 2] : 0.0;

    /// <summary>In seconds. Infinite before the first value, like <see cref="max"/>.</summary>
    public double min => storedPings.Count > 0 ? storedPings[0] : double.PositiveInfinity;

    /// <inheritdoc cref="min"/>
    public double max => storedPings.Count > 0 ? storedPings[^1] : double.NegativeInfinity;

    public void AddValue(double ping)
    {
        int at = storedPings.FindIndex(stored => stored > ping);
        if (at < 0)
            at = storedPings.Count;
        storedPings.Insert(at, ping);
        while (storedPings.Count >= storageSize)
            storedPings.RemoveAt(at > storageSize / 2 ? 0 : storedPings.Count - 1);
        int left = Math.Max(0, storedPings.Count - medianSize) / 2;
        avg = storedPings.Skip(left).SkipLast(left).DefaultIfEmpty().Average();
    }
}
