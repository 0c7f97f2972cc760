using System.Net;
using System.Net.Sockets;
using System.Threading.Channels;

namespace Orrery.Benchmarks.Online;

/// <summary>Stands between a player and the server and makes the way between them long and uneven. Nothing is lost or overtaken.</summary>
sealed class SlowLine : IDisposable
{
    const int stall = 500;

    readonly TcpListener listener = new(IPAddress.Loopback, 0);
    readonly CancellationTokenSource end = new();
    readonly OnlineOptions options;
    readonly int serverPort;

    public SlowLine(OnlineOptions options, int serverPort)
    {
        (this.options, this.serverPort) = (options, serverPort);
        listener.Start();
        _ = Accept();
    }

    /// <summary>Nothing arrives any more, on either side, and nobody is told. What was sent arrives when it speaks again.</summary>
    public bool isSilent { get; set; }

    /// <summary>The same for what the player says only. He still hears the others.</summary>
    public bool isMute { get; set; }

    public Uri address => new($"http://127.0.0.1:{((IPEndPoint)listener.LocalEndpoint).Port}/");

    public void Dispose()
    {
        end.Cancel();
        listener.Dispose();
    }

    async Task Accept()
    {
        try
        {
            while (true)
                _ = Carry(await listener.AcceptTcpClientAsync(end.Token));
        }
        catch (Exception e) when (e is OperationCanceledException or SocketException or ObjectDisposedException) { }
    }

    async Task Carry(TcpClient client)
    {
        using (client)
        using (var server = new TcpClient())
        {
            try
            {
                await server.ConnectAsync(IPAddress.Loopback, serverPort, end.Token);
                (client.NoDelay, server.NoDelay) = (true, true);
                await Task.WhenAny(Carry(client.GetStream(), server.GetStream(), isFromPlayer: true), Carry(server.GetStream(), client.GetStream()), Cut());
            }
            catch (Exception e) when (e is OperationCanceledException or SocketException) { }
        }
    }

    Task Cut() => Task.Delay(options.cuts > 0 ? TimeSpan.FromSeconds(options.cuts) : Timeout.InfiniteTimeSpan, end.Token);

    async Task Carry(NetworkStream from, NetworkStream to, bool isFromPlayer = false)
    {
        var underWay = Channel.CreateUnbounded<(DateTime arrival, byte[] bytes)>();
        var delivery = Deliver(underWay.Reader, to, isFromPlayer);
        byte[] buffer = new byte[16 << 10];
        try
        {
            while (await from.ReadAsync(buffer, end.Token) is > 0 and var length)
                underWay.Writer.TryWrite((DateTime.UtcNow.AddMilliseconds(Delay()), buffer[..length]));
        }
        catch (Exception e) when (e is OperationCanceledException or IOException) { }
        underWay.Writer.Complete();
        await delivery;
    }

    int Delay() => options.delay + Random.Shared.Next(-options.jitter, options.jitter + 1) + (Random.Shared.Next(100) < options.stalls ? stall : 0);

    async Task Deliver(ChannelReader<(DateTime arrival, byte[] bytes)> underWay, NetworkStream to, bool isFromPlayer)
    {
        try
        {
            await foreach (var (arrival, bytes) in underWay.ReadAllAsync(end.Token))
            {
                if (arrival - DateTime.UtcNow is var left && left > TimeSpan.Zero)
                    await Task.Delay(left, end.Token);
                while (isSilent || (isMute && isFromPlayer))
                    await Task.Delay(50, end.Token);
                await to.WriteAsync(bytes, end.Token);
            }
        }
        catch (Exception e) when (e is OperationCanceledException or IOException or ObjectDisposedException) { }
    }
}
