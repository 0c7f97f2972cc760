using System.Collections.Concurrent;
using System.Threading.Channels;
using Backend.Accounts;
using Cindermoor.Interop;

namespace Backend.Services;

/// <summary>The open push streams. A player may have several, from sessions that are just ending.</summary>
internal sealed class PushStreams : IDisposable
{
    // A client that reads nothing for this long has lost the thread; it subscribes anew and fetches everything.
    private const int MostWaiting = 256;

    private readonly ConcurrentDictionary<Channel<SystemEvent>, long> streams = new();
    private readonly Players players;

    public PushStreams(Players players)
    {
        this.players = players;
        players.SessionReplaced += EndSession;
    }

    public void Dispose() => players.SessionReplaced -= EndSession;

    public Channel<SystemEvent> Open(long player)
    {
        var stream = Channel.CreateBounded<SystemEvent>(new BoundedChannelOptions(MostWaiting) { SingleReader = true });
        streams[stream] = player;
        return stream;
    }

    public void Close(Channel<SystemEvent> stream) => streams.TryRemove(stream, out _);

    /// <param name="player">Nothing means everyone.</param>
    public void Send(SystemEvent news, long? player = null)
    {
        foreach (var (stream, owner) in streams)
        {
            if ((player is null || player == owner) && !stream.Writer.TryWrite(news))
                stream.Writer.TryComplete();
        }
    }

    private void EndSession(long player)
    {
        Send(new SystemEvent { DoubleLogin = new DoubleLogin() }, player);
        foreach (var (stream, _) in streams.Where(stream => stream.Value == player))
            stream.Writer.TryComplete();
    }
}
