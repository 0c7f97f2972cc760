using System.Net;
using System.Net.Security;
using Grpc.Net.Client;

namespace Cindermoor.Interop.Transport;

/// <summary>The protocol for the calls of a channel.</summary>
public enum CallTransport
{
    /// <summary>All calls share one connection.</summary>
    Http2,

    /// <summary>Each call has a WebSocket of its own. This also works on networks that don't support HTTP/2.</summary>
    WebSocket,
}

public sealed class BackendChannelOptions
{
    public CallTransport Transport { get; init; }

    /// <summary>A call with a longer response fails. Only the game's configuration needs more.</summary>
    public int MaxReceiveBytes { get; init; } = 4 * 1024 * 1024;

    /// <summary>Checks the server's certificate. Null leaves that to the system.</summary>
    public RemoteCertificateValidationCallback? AcceptCertificate { get; init; }

    /// <summary>Opens the connections. If null, only the first address of a host name is tried as long as it doesn't answer.</summary>
    public Func<SocketsHttpConnectionContext, CancellationToken, ValueTask<Stream>>? Connect { get; init; }

    /// <summary>If null, the system's proxy is used. A server on this machine is always called directly.</summary>
    public IWebProxy? Proxy { get; init; }

    /// <summary>For development against a server in the local network: session tokens may be sent over plain http.</summary>
    public bool AllowPlainCredentials { get; init; }
}

/// <summary>Opens channels to the backend's services.</summary>
public static class BackendChannel
{
    /// <summary>Nothing is sent before the first call. Disposing the channel ends the calls that still run.</summary>
    public static GrpcChannel Create(Uri address, BackendChannelOptions? options = null)
    {
        options ??= new BackendChannelOptions();
        HttpMessageHandler handler = Connections(address, options);
        if (options.Transport == CallTransport.WebSocket)
            handler = new WebSocketCallHandler(new HttpMessageInvoker(handler));
        else
            handler = new ServerShutdownHandler(handler);

        return GrpcChannel.ForAddress(
            address,
            new GrpcChannelOptions
            {
                HttpHandler = new CredentialGuard(handler, options.AllowPlainCredentials),
                DisposeHttpClient = true,
                MaxReceiveMessageSize = options.MaxReceiveBytes,
            }
        );
    }

    static SocketsHttpHandler Connections(Uri address, BackendChannelOptions options) =>
        new()
        {
            // A proxy couldn't reach a server on this machine.
            UseProxy = !address.IsLoopback,
            Proxy = options.Proxy,
            UseCookies = false,
            SslOptions = { RemoteCertificateValidationCallback = options.AcceptCertificate },
            AllowAutoRedirect = false,
            AutomaticDecompression = DecompressionMethods.None,
            ConnectCallback = options.Connect,
            ConnectTimeout = TimeSpan.FromSeconds(10),
            EnableMultipleHttp2Connections = true,
            // When the machine's address has changed, only these pings show that the connection is lost. Calls wait until then.
            KeepAlivePingDelay = ConnectionTimes.KeepAliveInterval,
            KeepAlivePingTimeout = ConnectionTimes.KeepAliveTimeout,
            PooledConnectionIdleTimeout = Timeout.InfiniteTimeSpan,
        };
}
