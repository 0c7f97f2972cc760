using System.Net;
using System.Net.Http.Headers;
using System.Net.WebSockets;

namespace Cindermoor.Interop.Transport;

/// <summary>Sends each HTTP/2 request of a gRPC channel over a WebSocket of its own.</summary>
internal sealed class WebSocketCallHandler(HttpMessageInvoker connections) : HttpMessageHandler
{
    static readonly TimeSpan ConnectTimeout = TimeSpan.FromSeconds(10);

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        var socket = await ConnectAsync(request.RequestUri!, cancellation).ConfigureAwait(false);
        var call = new CallSocket(socket);
        var running = new CancellationTokenSource();
        try
        {
            await call.SendHeadAsync(HeadOf(request), cancellation).ConfigureAwait(false);
            var sending = SendBodyAsync(request.Content, call, running.Token);
            var head = await call.ReceiveHeadAsync(cancellation).ConfigureAwait(false);
            return ResponseOf(request, head, new ResponseBody(call, sending, running));
        }
        catch (Exception fault)
        {
            running.Cancel();
            call.Abort();
            call.Dispose();
            if (fault is IOException or WebSocketException)
                throw new HttpRequestException("The call was cut off.", new IOException(fault.Message, fault));
            throw;
        }
    }

    protected override void Dispose(bool disposing)
    {
        if (disposing)
            connections.Dispose();
        base.Dispose(disposing);
    }

    async Task<WebSocket> ConnectAsync(Uri address, CancellationToken cancellation)
    {
        var socket = new ClientWebSocket();
        socket.Options.AddSubProtocol(CallSocket.Protocol);
        socket.Options.KeepAliveInterval = ConnectionTimes.KeepAliveInterval;
        socket.Options.KeepAliveTimeout = ConnectionTimes.KeepAliveTimeout;
        var target = new UriBuilder(address) { Scheme = address.Scheme == Uri.UriSchemeHttps ? Uri.UriSchemeWss : Uri.UriSchemeWs };
        using var timeout = CancellationTokenSource.CreateLinkedTokenSource(cancellation);
        timeout.CancelAfter(ConnectTimeout);
        try
        {
            await socket.ConnectAsync(target.Uri, connections, timeout.Token).ConfigureAwait(false);
            return socket;
        }
        catch (Exception fault)
        {
            socket.Dispose();
            // By this type, the channel distinguishes an unreachable server from other failures.
            if (fault is WebSocketException || !cancellation.IsCancellationRequested)
                throw new HttpRequestException("The server can't be reached.", new IOException(fault.Message, fault));
            throw;
        }
    }

    static CallHeaders HeadOf(HttpRequestMessage request)
    {
        var head = new CallHeaders { { CallHeaders.Path, request.RequestUri!.PathAndQuery } };
        Append(head, request.Headers);
        if (request.Content is { } content)
            Append(head, content.Headers);
        return head;
    }

    static void Append(CallHeaders head, HttpHeaders headers)
    {
        foreach (var (name, values) in headers.NonValidated)
        foreach (string value in values)
            head.Add(name.ToLowerInvariant(), value);
    }

    static async Task SendBodyAsync(HttpContent? content, CallSocket call, CancellationToken cancellation)
    {
        try
        {
            if (content is not null)
                await content.CopyToAsync(new RequestBody(call), cancellation).ConfigureAwait(false);
            await call.SendEndAsync([], cancellation).ConfigureAwait(false);
        }
        catch (Exception)
        {
            // The reader of the response gets an error, too.
            call.Abort();
        }
    }

    static HttpResponseMessage ResponseOf(HttpRequestMessage request, CallHeaders head, ResponseBody body)
    {
        if (!int.TryParse(head.Find(CallHeaders.Status), out int status))
            throw new CallFormatException("The answer has no status.");
        var response = new HttpResponseMessage((HttpStatusCode)status)
        {
            RequestMessage = request,
            Version = HttpVersion.Version20,
            Content = new StreamContent(body),
        };
        foreach (var (name, value) in head)
        {
            if (name != CallHeaders.Status && !response.Headers.TryAddWithoutValidation(name, value))
                response.Content.Headers.TryAddWithoutValidation(name, value);
        }
        body.Ended = trailers =>
        {
            foreach (var (name, value) in trailers)
                response.TrailingHeaders.TryAddWithoutValidation(name, value);
        };
        return response;
    }

    sealed class RequestBody(CallSocket call) : BodyStream
    {
        public override bool CanWrite => true;

        public override async ValueTask WriteAsync(ReadOnlyMemory<byte> buffer, CancellationToken cancellation = default) =>
            await call.SendBodyAsync(buffer, cancellation).ConfigureAwait(false);
    }

    sealed class ResponseBody(CallSocket call, Task sending, CancellationTokenSource running) : BodyStream
    {
        public Action<CallHeaders>? Ended { get; set; }

        public override bool CanRead => true;

        public override async ValueTask<int> ReadAsync(Memory<byte> buffer, CancellationToken cancellation = default)
        {
            int length = await call.ReceiveBodyAsync(buffer, cancellation).ConfigureAwait(false);
            if (length == 0 && call.Trailers is { } trailers && Ended is { } ended)
            {
                Ended = null;
                ended(trailers);
            }
            return length;
        }

        protected override void Dispose(bool disposing)
        {
            if (disposing && !running.IsCancellationRequested)
                _ = FinishAsync();
            base.Dispose(disposing);
        }

        async Task FinishAsync()
        {
            // Nobody needs the rest of an unfinished request or response.
            if (!sending.IsCompleted || call.Trailers is null)
                call.Abort();
            running.Cancel();
            await sending.ConfigureAwait(false);
            call.Dispose();
        }
    }
}
