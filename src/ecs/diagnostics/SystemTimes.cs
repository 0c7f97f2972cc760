namespace Loam.ECS;

/// <summary>Adds up the time that each system takes, with what it leaves behind for the storage to sort in.</summary>
public sealed class SystemTimes
{
    readonly Dictionary<string, TimeSpan> times = [];

    /// <summary>The greatest first.</summary>
    public IEnumerable<(string system, TimeSpan time)> slowest => times.OrderByDescending(static t => t.Value).Select(static t => (t.Key, t.Value));

    internal void Add(IContext system, TimeSpan time)
    {
        string name = system.GetType().Name;
        times[name] = times.GetValueOrDefault(name) + time;
    }
}
