namespace Loam.Analytics;

/// <summary>An event as those who send it read it.</summary>
public interface IDataRead
{
    string GetName();

    /// <summary>None for an event without values.</summary>
    IReadOnlyDictionary<string, object>? GetDictionary();
}
