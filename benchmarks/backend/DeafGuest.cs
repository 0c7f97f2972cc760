using System.Net;
using System.Net.Http.Headers;
using System.Net.Sockets;

namespace Backend.Benchmarks;

/// <summary>Asks for all that a player has, over and over, and reads nothing of it.</summary>
sealed class DeafGuest : IDisposable
{
    // As many as a connection may have open; together more than the server answers at once.
    const int Questions = 64,
        Connections = 4;

    static readonly byte[] nothing = new byte[5];

    readonly HttpClient[] connections;
    readonly TaskCompletionSource isDeaf = new(TaskCreationOptions.RunContinuationsAsynchronously);

    DeafGuest(Uri address, string session)
    {
        connections = [.. Enumerable.Range(0, Connections).Select(_ => Connect(address))];
        foreach (var connection in connections)
            connection.DefaultRequestHeaders.Add("Authorization", session);
    }

    HttpClient Connect(Uri address) =>
        new(
            new SocketsHttpHandler
            {
                UseProxy = false,
                ConnectCallback = async (context, end) =>
                {
                    var socket = new Socket(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true, ReceiveBufferSize = 4096 };
                    await socket.ConnectAsync(context.DnsEndPoint, end);
                    return new DeafStream(socket, isDeaf.Task);
                },
            }
        )
        {
            BaseAddress = address,
        };

    public static async Task<DeafGuest> ComeAsync(Uri address, string device)
    {
        var guest = new DeafGuest(address, await BackendBench.LoginAsync(address, device));
        foreach (var connection in guest.connections)
            using (await AskAsync(connection)) { }
        guest.isDeaf.SetResult();
        foreach (var connection in guest.connections)
            for (int i = 0; i < Questions; i++)
                _ = AskAsync(connection).ContinueWith(static answer => _ = answer.Exception, TaskScheduler.Default);
        return guest;
    }

    public void Dispose()
    {
        foreach (var connection in connections)
            connection.Dispose();
    }

    static Task<HttpResponseMessage> AskAsync(HttpClient connection)
    {
        var question = new HttpRequestMessage(HttpMethod.Post, "com.orrery.interop.BulkDataService/GetAll")
        {
            Content = new ByteArrayContent(nothing),
            Version = HttpVersion.Version20,
            VersionPolicy = HttpVersionPolicy.RequestVersionExact,
        };
        question.Content.Headers.ContentType = new MediaTypeHeaderValue("application/grpc");
        question.Headers.TE.Add(new TransferCodingWithQualityHeaderValue("trailers"));
        return connection.SendAsync(question, HttpCompletionOption.ResponseHeadersRead);
    }

    sealed class DeafStream(Socket socket, Task isDeaf) : NetworkStream(socket, ownsSocket: true)
    {
        public override async ValueTask<int> ReadAsync(Memory<byte> buffer, CancellationToken end = default)
        {
            if (isDeaf.IsCompleted)
                await Task.Delay(Timeout.Infinite, end);
            return await base.ReadAsync(buffer, end);
        }
    }
}
