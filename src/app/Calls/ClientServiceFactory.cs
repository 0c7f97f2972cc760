using Cindermoor.Interop.Transport;
using Grpc.Core;
using Grpc.Core.Interceptors;
using Grpc.Net.Client;

namespace Orrery.App;

/// <summary>
/// Makes the clients of the backend's services. Those of one address and transport share a connection, which ends with the
/// last of them. Main thread only.
/// </summary>
public static class ClientServiceFactory
{
    // The game's configuration is the largest answer by far.
    const int mostBytes = 16 << 20;

    static readonly List<CacheObject> channels = [];

    /// <param name="pass">Its token is sent with every call; null for calls that need no login.</param>
    /// <param name="webSocketMode">For services with long streams.</param>
    public static T Create<T>(Uri uri, CallsPass? pass, bool webSocketMode)
        where T : ClientBase<T>
    {
        var channel = GetCachedChannel(uri, webSocketMode);
        var calls = channel.channel.Intercept(new CallsLogger());
        if (pass != null)
            calls = calls.Intercept(new CallsCredentials(pass));
        var end = new CancellationTokenSource();
        calls = calls.Intercept(new CallsCache()).Intercept(new CallsThrottle(end.Token, pass));
        var client = (T)Activator.CreateInstance(typeof(T), calls)!;
        channel.clients.Add(client, end);
        return client;
    }

    /// <summary>The client is needed no more and its unary calls fail; streams end with the connection. Harmless a second time.</summary>
    public static void Release<T>(T? client)
        where T : ClientBase<T>
    {
        if (client == null || channels.Find(c => c.clients.ContainsKey(client)) is not { } connection)
            return;
        connection.clients.Remove(client, out var end);
        end!.Cancel();
        if (connection.clients.Count > 0)
            return;
        channels.Remove(connection);
        connection.channel.Dispose();
    }

    static CacheObject GetCachedChannel(Uri uri, bool webSocketMode)
    {
        if (channels.Find(c => c.uri == uri && c.webSocketMode == webSocketMode) is { } known)
            return known;
        var made = new CacheObject(uri, webSocketMode, CreateChannel(uri, webSocketMode));
        channels.Add(made);
        return made;
    }

    static GrpcChannel CreateChannel(Uri uri, bool forceWebSocketMode) =>
        BackendChannel.Create(
            uri,
            new BackendChannelOptions
            {
                Transport = forceWebSocketMode ? CallTransport.WebSocket : CallTransport.Http2,
                MaxReceiveBytes = mostBytes,
                AcceptCertificate = Engine.current.http.certificates.Accept,
                Connect = QuickestAddress.Connect,
            }
        );

    sealed record CacheObject(Uri uri, bool webSocketMode, GrpcChannel channel)
    {
        /// <summary>With what cuts off the calls of each.</summary>
        public Dictionary<object, CancellationTokenSource> clients { get; } = new(ReferenceEqualityComparer.Instance);
    }
}
