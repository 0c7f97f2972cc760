using Hollin;

namespace Trellic.Event;

/// <param name="Timestamp">Seconds since 1970, in UTC.</param>
/// <param name="Id">Distinguishes events of the same second.</param>
public readonly record struct TrellicEventContext(long Timestamp, int Id, string Event, string App)
{
    public static TrellicEventContext Create(string name, string app, DateTimeOffset? time = null) =>
        new((time ?? Engine.current.time.utcNow).ToUnixTimeSeconds(), Random.Shared.Next(), name.ToField(), app.ToField());
}

/// <summary>An event as a line of the buffer and of the upload.</summary>
/// <param name="Attributes">Strings and doubles.</param>
public readonly record struct TrellicEventData(TrellicEventContext Context, OrderedDictionary<string, object> Attributes)
{
    public string Encode() => TrellicJson.Serialize(new object[] { Context.Timestamp, Context.Id, Context.Event, Context.App, Attributes });
}
