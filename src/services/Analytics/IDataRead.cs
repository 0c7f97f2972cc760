namespace Loam.Analytics;

/// <summary>An event as those who send it read it.</summary>
public interface IDataRead
{
    string GetName();

    /// <summary>When it happened. Null is now.</summary>
    DateTimeOffset? time { get; }

    /// <summary>None for an event without values.</summary>
    IReadOnlyDictionary<string, object>? GetDictionary();
}
