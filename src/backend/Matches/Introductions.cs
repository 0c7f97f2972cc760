using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using LiteNetLib;

namespace Backend.Matches;

/// <summary>
/// Makes two players' machines known to each other, so that they can talk directly. Each asks with the match's token and hears
/// where the other one has asked from.
/// </summary>
internal sealed class Introductions : INatPunchListener, IDisposable
{
    const int MostWaiting = 10_000;

    /// <summary>The match begins a few seconds later, also where names are found slowly.</summary>
    static readonly TimeSpan LongestLookup = TimeSpan.FromSeconds(1);

    readonly LocalBackendOptions options;
    readonly NetManager net;
    readonly ConcurrentDictionary<string, (IPEndPoint Local, IPEndPoint Remote)> waiting = new();

    public Introductions(LocalBackendOptions options)
    {
        this.options = options;
        net = new NetManager(new EventBasedNetListener()) { NatPunchEnabled = true, IPv6Enabled = true };
        net.NatPunchModule.UnsyncedEvents = true;
        net.NatPunchModule.Init(this);
    }

    /// <summary>That of the server. Most servers never need the socket: their only player fights against bots.</summary>
    public int WantedPort { get; set; }

    /// <summary>Opens the socket when two players meet for the first time.</summary>
    /// <returns>Where the client of this call asks; null where there is no way. Everything goes through the server then, which is slower and no harm.</returns>
    public async Task<IPEndPoint?> OpenAsync(HttpContext call) =>
        await FindOwnAddressAsync(call.Request.Host.Host, call.Connection.RemoteIpAddress) is { } address && Open() is > 0 and int port
            ? new IPEndPoint(address, port)
            : null;

    int Open()
    {
        lock (net)
            return net.IsRunning || net.Start(WantedPort) ? net.LocalPort : 0;
    }

    /// <summary>By which the client has come. A name has one of each kind, and his own machine may know one kind only.</summary>
    async Task<IPAddress?> FindOwnAddressAsync(string host, IPAddress? client)
    {
        if (IPAddress.TryParse(host, out var known))
            return known;
        // Nobody has the server look up names that he has made up.
        if (!host.Equals(options.PublicHost, StringComparison.OrdinalIgnoreCase))
            return null;
        var kind = client is { AddressFamily: AddressFamily.InterNetworkV6, IsIPv4MappedToIPv6: false }
            ? AddressFamily.InterNetworkV6
            : AddressFamily.InterNetwork;
        try
        {
            return (await Dns.GetHostAddressesAsync(host, kind).WaitAsync(LongestLookup)).FirstOrDefault();
        }
        catch (Exception fault) when (fault is SocketException or TimeoutException)
        {
            return null;
        }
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
