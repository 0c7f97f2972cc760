using System.Collections.Concurrent;
using System.Net;
using LiteNetLib;

namespace Backend.Matches;

/// <summary>
/// Makes two players' machines known to each other, so that they can talk directly. Each asks with the match's token and hears
/// where the other one has asked from.
/// </summary>
internal sealed class Introductions : INatPunchListener, IDisposable
{
    const int MostWaiting = 10_000;

    readonly NetManager net;
    readonly ConcurrentDictionary<string, (IPEndPoint Local, IPEndPoint Remote)> waiting = new();

    public Introductions()
    {
        net = new NetManager(new EventBasedNetListener()) { NatPunchEnabled = true, IPv6Enabled = true };
        net.NatPunchModule.UnsyncedEvents = true;
        net.NatPunchModule.Init(this);
    }

    /// <summary>That of the server. Most servers never need the socket: their only player fights against bots.</summary>
    public int WantedPort { get; set; }

    /// <summary>Opens the socket when two players meet for the first time.</summary>
    /// <returns>0 where that fails. Everything goes through the server then, which is slower and no harm.</returns>
    public int Open()
    {
        lock (net)
            return net.IsRunning || net.Start(WantedPort) ? net.LocalPort : 0;
    }

    public void Dispose() => net.Stop();

    void INatPunchListener.OnNatIntroductionRequest(IPEndPoint localEndPoint, IPEndPoint remoteEndPoint, string token)
    {
        if (!waiting.TryGetValue(token, out var first) || first.Remote.Equals(remoteEndPoint))
        {
            if (waiting.Count >= MostWaiting)
                waiting.Clear();
            waiting[token] = (localEndPoint, new IPEndPoint(remoteEndPoint.Address, remoteEndPoint.Port));
            return;
        }
        // They ask again until they have heard each other: the next pair of questions makes the next introduction.
        waiting.TryRemove(token, out _);
        net.NatPunchModule.NatIntroduce(first.Local, first.Remote, localEndPoint, remoteEndPoint, token);
    }

    void INatPunchListener.OnNatIntroductionSuccess(IPEndPoint targetEndPoint, NatAddressType type, string token) { }
}
