namespace Loam.Analytics;

/// <summary>An event as the services read it.</summary>
public interface IDataRead
{
    string GetName();

    /// <summary>The time of the event. Null means now.</summary>
    DateTimeOffset? time { get; }

    /// <summary>Null for an event without values.</summary>
    IReadOnlyDictionary<string, object>? GetDictionary();
}
