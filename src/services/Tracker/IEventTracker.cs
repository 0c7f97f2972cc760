namespace Trellic;

/// <summary>Notes what has happened and brings it to a collector. Main thread only.</summary>
public interface IEventTracker : IDisposable
{
    /// <summary>Begins an event: its values follow, <see cref="IEvent.Send"/> ends it.</summary>
    /// <param name="time">When it happened. Null is now.</param>
    IEvent Track(string name, DateTimeOffset? time = null);

    /// <summary>Uploads what is buffered. What the collector does not take waits for the next time.</summary>
    Task Flush();
}

public interface IEvent
{
    /// <summary>Cut to 128 printable characters.</summary>
    IEvent AddString(string key, string? value);

    IEvent AddNumber(string key, double value);

    /// <returns>Ends when the event is in the buffer.</returns>
    Task Send();
}
