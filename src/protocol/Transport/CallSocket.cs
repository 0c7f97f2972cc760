using System.Net.WebSockets;

namespace Cindermoor.Interop.Transport;

/// <summary>
/// A call on a WebSocket of its own, for clients and servers. Each side sends a text message with the headers, any number of binary messages with the
/// body, and a text message with the trailers as the last one. The body can be split into messages anywhere. One reader and one writer may work at the
/// same time.
/// </summary>
public sealed class CallSocket(WebSocket socket) : IDisposable
{
    /// <summary>The WebSocket subprotocol that stands for this format.</summary>
    public const string Protocol = "grpc-call-1";

    /// <summary>The peer's trailers. Null until its body has ended.</summary>
    public CallHeaders? Trailers { get; private set; }

    /// <summary>Cancels the call. The peer notices at once.</summary>
    public void Abort() => socket.Abort();

    public void Dispose() => socket.Dispose();

    public ValueTask SendHeadAsync(CallHeaders head, CancellationToken cancellation) => SendTextAsync(head, cancellation);

    public ValueTask SendBodyAsync(ReadOnlyMemory<byte> part, CancellationToken cancellation) =>
        part.IsEmpty ? default : SendAsync(part, WebSocketMessageType.Binary, cancellation);

    public ValueTask SendEndAsync(CallHeaders trailers, CancellationToken cancellation) => SendTextAsync(trailers, cancellation);

    /// <summary>Sends that nothing follows, so that the peer may close the connection, too.</summary>
    public async Task CloseAsync(CancellationToken cancellation)
    {
        if (socket.State is WebSocketState.Open or WebSocketState.CloseReceived)
            await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, cancellation).ConfigureAwait(false);
    }

    public async ValueTask<CallHeaders> ReceiveHeadAsync(CancellationToken cancellation)
    {
        byte[] buffer = new byte[1024];
        var first = await ReceiveAsync(buffer, cancellation).ConfigureAwait(false);
        if (first.MessageType != WebSocketMessageType.Text)
            throw new CallFormatException("The call doesn't begin with its headers.");
        return await ReceiveTextAsync(buffer, first, cancellation).ConfigureAwait(false);
    }

    /// <returns>0 when the body has ended. <see cref="Trailers"/> are then set.</returns>
    public async ValueTask<int> ReceiveBodyAsync(Memory<byte> buffer, CancellationToken cancellation)
    {
        if (Trailers is not null || buffer.IsEmpty)
            return 0;
        while (true)
        {
            var part = await ReceiveAsync(buffer, cancellation).ConfigureAwait(false);
            if (part.MessageType == WebSocketMessageType.Text)
            {
                Trailers = await ReceiveTextAsync(buffer, part, cancellation).ConfigureAwait(false);
                return 0;
            }
            if (part.Count > 0)
                return part.Count;
        }
    }

    /// <summary>Discards further messages until the peer has closed the call or has disconnected.</summary>
    public async Task WaitForCloseAsync(CancellationToken cancellation)
    {
        byte[] rest = new byte[1024];
        try
        {
            ValueWebSocketReceiveResult part;
            do part = await socket.ReceiveAsync(rest.AsMemory(), cancellation).ConfigureAwait(false);
            while (part.MessageType != WebSocketMessageType.Close);
        }
        catch (WebSocketException)
        {
            // The peer has disconnected, which is the usual way to cancel a call.
        }
    }

    async ValueTask<ValueWebSocketReceiveResult> ReceiveAsync(Memory<byte> buffer, CancellationToken cancellation)
    {
        try
        {
            var part = await socket.ReceiveAsync(buffer, cancellation).ConfigureAwait(false);
            return part.MessageType == WebSocketMessageType.Close ? throw new IOException("The call was cut off.") : part;
        }
        catch (WebSocketException fault)
        {
            throw new IOException("The connection was lost.", fault);
        }
    }

    async ValueTask<CallHeaders> ReceiveTextAsync(ReadOnlyMemory<byte> start, ValueWebSocketReceiveResult part, CancellationToken cancellation)
    {
        byte[] text = new byte[Math.Max(1024, part.Count)];
        start.Span[..part.Count].CopyTo(text);
        int length = part.Count;
        while (!part.EndOfMessage)
        {
            if (length == text.Length)
                Array.Resize(ref text, Math.Min(length * 2, CallHeaders.MaxBytes + 1));
            part = await ReceiveAsync(text.AsMemory(length), cancellation).ConfigureAwait(false);
            length += part.Count;
            if (length > CallHeaders.MaxBytes)
                throw new CallFormatException($"The headers are longer than {CallHeaders.MaxBytes} bytes.");
        }
        return CallHeaders.Decode(text.AsSpan(0, length));
    }

    async ValueTask SendTextAsync(CallHeaders headers, CancellationToken cancellation)
    {
        byte[] text = headers.Encode();
        if (text.Length > CallHeaders.MaxBytes)
            throw new CallFormatException($"The headers are longer than {CallHeaders.MaxBytes} bytes.");
        await SendAsync(text, WebSocketMessageType.Text, cancellation).ConfigureAwait(false);
    }

    async ValueTask SendAsync(ReadOnlyMemory<byte> message, WebSocketMessageType type, CancellationToken cancellation)
    {
        try
        {
            await socket.SendAsync(message, type, endOfMessage: true, cancellation).ConfigureAwait(false);
        }
        catch (WebSocketException fault)
        {
            throw new IOException("The connection was lost.", fault);
        }
    }
}
