using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Client.Tests;

/// <summary>Passes all on to a server of this machine, and keeps what players have told it.</summary>
sealed class ListeningPort : IDisposable
{
    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly StringBuilder text = new();
    readonly int server;

    public ListeningPort(int server)
    {
        this.server = server;
        listener.Start();
        _ = AcceptAsync();
    }

    public Uri address => new($"http://{listener.LocalEndpoint}/");

    public string heard
    {
        get
        {
            lock (text)
                return text.ToString();
        }
    }

    public void Dispose() => listener.Dispose();

    async Task AcceptAsync()
    {
        try
        {
            while (true)
                _ = PassAsync(await listener.AcceptTcpClientAsync().ConfigureAwait(false));
        }
        catch (Exception e) when (e is SocketException or ObjectDisposedException)
        {
            // The test is over.
        }
    }

    async Task PassAsync(TcpClient player)
    {
        using var here = player;
        using var there = new TcpClient();
        await there.ConnectAsync(IPAddress.Loopback, server).ConfigureAwait(false);
        var (up, down) = (here.GetStream(), there.GetStream());
        await Task.WhenAny(PassAsync(up, down, isPlayer: true), PassAsync(down, up, isPlayer: false)).ConfigureAwait(false);
    }

    async Task PassAsync(Stream from, Stream to, bool isPlayer)
    {
        byte[] buffer = new byte[4096];
        try
        {
            while (await from.ReadAsync(buffer).ConfigureAwait(false) is > 0 and var length)
            {
                if (isPlayer)
                    lock (text)
                        text.Append(Encoding.Latin1.GetString(buffer, 0, length));
                await to.WriteAsync(buffer.AsMemory(0, length)).ConfigureAwait(false);
            }
        }
        catch (Exception e) when (e is IOException or ObjectDisposedException)
        {
            // One side has hung up.
        }
    }
}
