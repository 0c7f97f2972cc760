using System.Net;
using System.Net.Sockets;

namespace Hollin;

/// <summary>
/// Connects to the first address of a server that responds. Many names have an IPv4 and an IPv6 address, and one of them may be unreachable without an
/// error. Any thread.
/// </summary>
public static class QuickestAddress
{
    /// <summary>If an address takes longer than this, the next one is tried in parallel.</summary>
    static readonly TimeSpan headStart = TimeSpan.FromSeconds(0.25);

    /// <summary>Callback for the options of an HTTP handler.</summary>
    public static async ValueTask<Stream> Connect(SocketsHttpConnectionContext connection, CancellationToken cancel)
    {
        var (host, port) = (connection.DnsEndPoint.Host, connection.DnsEndPoint.Port);
        var addresses = await Dns.GetHostAddressesAsync(host, cancel).ConfigureAwait(false);
        var socket = await Connect(addresses.Select(address => new IPEndPoint(address, port)), cancel).ConfigureAwait(false);
        return new NetworkStream(socket, ownsSocket: true);
    }

    /// <exception cref="SocketException">None of the addresses responds.</exception>
    public static async Task<Socket> Connect(IEnumerable<IPEndPoint> addresses, CancellationToken cancel)
    {
        using var end = CancellationTokenSource.CreateLinkedTokenSource(cancel);
        var left = new Queue<IPEndPoint>(Interleave(addresses));
        var tries = new List<Task<Socket>>();
        while (true)
        {
            if (left.TryDequeue(out var address))
                tries.Add(Try(address, end.Token));
            var first = await Task.WhenAny(left.Count > 0 ? [.. tries, Task.Delay(headStart, end.Token)] : tries).ConfigureAwait(false);
            if (first is not Task<Socket> ended)
                continue;
            tries.Remove(ended);
            // Reading the exception marks it as handled. Otherwise it would be logged.
            if (ended.Exception != null && tries.Count + left.Count > 0)
                continue;
            await end.CancelAsync().ConfigureAwait(false);
            tries.ForEach(static late => _ = DisposeLate(late));
            return await ended.ConfigureAwait(false);
        }
    }

    /// <summary>Alternates between IPv6 and IPv4 addresses, each in the system's order.</summary>
    static IEnumerable<IPEndPoint> Interleave(IEnumerable<IPEndPoint> addresses) =>
        addresses
            .GroupBy(static address => address.AddressFamily)
            .SelectMany(static kind => kind.Index())
            .OrderBy(static entry => entry.Index)
            .Select(static entry => entry.Item);

    static async Task<Socket> Try(IPEndPoint address, CancellationToken cancel)
    {
        var socket = new Socket(address.AddressFamily, SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        try
        {
            await socket.ConnectAsync(address, cancel).ConfigureAwait(false);
            return socket;
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }

    static async Task DisposeLate(Task<Socket> late)
    {
        try
        {
            (await late.ConfigureAwait(false)).Dispose();
        }
        catch (Exception e) when (e is SocketException or OperationCanceledException)
        {
            // The connection was never established.
        }
    }
}
