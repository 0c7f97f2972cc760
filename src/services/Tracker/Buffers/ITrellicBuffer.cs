using Trellic.Event;

namespace Trellic.Buffer;

/// <summary>Keeps events until the collector has accepted them. Main thread only.</summary>
public interface ITrellicBuffer : IDisposable
{
    Task Append(TrellicEventData data);

    /// <summary>Uploads all events recorded so far.</summary>
    Task FlushLines();
}
