using Trellic.Event;

namespace Trellic.Buffer;

/// <summary>Keeps events until a collector has taken them. Main thread only.</summary>
public interface ITrellicBuffer : IDisposable
{
    Task Append(TrellicEventData data);

    /// <summary>Uploads everything up to now.</summary>
    Task FlushLines();
}
