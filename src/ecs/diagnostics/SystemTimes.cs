namespace Loam.ECS;

/// <summary>Adds up the time of each system, including the work that its changes cause in the storage.</summary>
public sealed class SystemTimes
{
    readonly Dictionary<string, TimeSpan> times = [];

    /// <summary>The slowest first.</summary>
    public IEnumerable<(string system, TimeSpan time)> slowest => times.OrderByDescending(static t => t.Value).Select(static t => (t.Key, t.Value));

    internal void Add(IContext system, TimeSpan time)
    {
        string name = system.GetType().Name;
        times[name] = times.GetValueOrDefault(name) + time;
    }
}
