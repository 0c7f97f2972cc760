using Hollin;

namespace Trellic.Event;

/// <param name="Timestamp">Seconds since 1970, in UTC.</param>
/// <param name="Id">Tells apart what happened in the same second.</param>
public readonly record struct TrellicEventContext(long Timestamp, int Id, string Event, string App)
{
    public static TrellicEventContext Create(string name, string app, DateTimeOffset? time = null) =>
        new((time ?? Engine.current.time.utcNow).ToUnixTimeSeconds(), Random.Shared.Next(), name.ToField(), app.ToField());
}

/// <summary>A line of the buffer and of the upload.</summary>
/// <param name="Attributes">Texts and doubles.</param>
public readonly record struct TrellicEventData(TrellicEventContext Context, OrderedDictionary<string, object> Attributes)
{
    public string Encode() => TrellicJson.Serialize(new object[] { Context.Timestamp, Context.Id, Context.Event, Context.App, Attributes });
}
