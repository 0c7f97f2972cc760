namespace Trellic;

/// <summary>Records events and uploads them to a collector. Main thread only.</summary>
public interface IEventTracker : IDisposable
{
    /// <summary>Starts an event. Add its values, then call <see cref="IEvent.Send"/>.</summary>
    /// <param name="time">The time of the event. Null means now.</param>
    IEvent Track(string name, DateTimeOffset? time = null);

    /// <summary>Uploads the buffered events. Those that the collector doesn't accept are sent again with the next upload.</summary>
    Task Flush();
}

public interface IEvent
{
    /// <summary>The value is cut to 128 printable characters.</summary>
    IEvent AddString(string key, string? value);

    IEvent AddNumber(string key, double value);

    /// <returns>Completes when the event is in the buffer.</returns>
    Task Send();
}
