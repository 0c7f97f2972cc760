using Trellic.Buffer;
using Trellic.Event;

namespace Trellic.Tracker;

public sealed class TrellicTracker(ITrellicBuffer buffer, string app) : IEventTracker
{
    public IEvent Track(string name, DateTimeOffset? time) => new TrellicEvent(TrellicEventContext.Create(name, app, time), buffer);

    public Task Flush() => buffer.FlushLines();

    public void Dispose() => buffer.Dispose();
}
