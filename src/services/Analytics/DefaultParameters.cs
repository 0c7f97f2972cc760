namespace Loam.Analytics;

/// <summary>Values that are added to every event.</summary>
public readonly record struct DefaultParameters
{
    internal Data.Item[]? items { get; private init; }

    public DefaultParameters AddData(string key, object value) => new() { items = [.. items ?? [], new Data.Item(key, value)] };
}
