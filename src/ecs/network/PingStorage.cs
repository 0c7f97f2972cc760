namespace Loam.ECS.Network;

/// <summary>The last round trips in ascending order, and their mean without the extremes.</summary>
/// <param name="medianSize">How many values from the middle count.</param>
public sealed class PingStorage(int storageSize, int medianSize)
{
    readonly List<double> storedPings = [];

    /// <summary>Seconds.</summary>
    public double avg { get; private set; }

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
