using Trellic.Buffer;

namespace Trellic.Event;

sealed class TrellicEvent(TrellicEventContext context, ITrellicBuffer buffer) : IEvent
{
    // For strings, and again for numbers. The collector refuses more.
    const int maxValues = 30;

    readonly OrderedDictionary<string, object> attributes = [];

    public IEvent AddString(string key, string? value)
    {
        attributes[key.ToField()] = (value ?? "").ToValue();
        return this;
    }

    public IEvent AddNumber(string key, double value)
    {
        attributes[key.ToField()] = value;
        return this;
    }

    public Task Send()
    {
        int numbers = attributes.Values.Count(static value => value is double);
        return numbers > maxValues || attributes.Count - numbers > maxValues ? Task.CompletedTask : buffer.Append(new TrellicEventData(context, attributes));
    }
}
