namespace Loam.Analytics;

/// <summary>
/// An event, put together in one expression:
/// <c>Analytics.AddEvent(Data.Default.SetName("first_nft").AddData("count", 1))</c>. Names are in snake_case.
/// </summary>
public readonly record struct Data : IDataRead
{
    public static readonly Data Default;

    Item[]? items { get; init; }

    public string name
    {
        get => field ?? "";
        private init;
    }

    /// <summary>The time of an event that was kept; null for one that is sent at once.</summary>
    public DateTimeOffset? time { get; private init; }

    public Data SetName(string newName) => this with { name = newName };

    public Data SetTime(DateTimeOffset newTime) => this with { time = newTime };

    public Data AddData(string key, object value) => this with { items = [.. items ?? [], new Item(key, value)] };

    /// <summary>Parameters never replace the event's own values of the same name.</summary>
    public Data AddData(DefaultParameters parameters) => this with { items = [.. items ?? [], .. parameters.items ?? []] };

    public string GetName() => name;

    public IReadOnlyDictionary<string, object>? GetDictionary() =>
        items is { Length: > 0 } ? items.DistinctBy(item => item.name).ToDictionary(item => item.name, item => item.data) : null;

    /// <param name="data">A text, a number, a bool or a value of an enumeration.</param>
    public readonly record struct Item(string name, object data);
}
