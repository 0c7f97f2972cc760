using System.Net;
using System.Net.Http.Headers;

namespace Hollin;

/// <summary>
/// Requests to the web. Whoever awaits one on the main thread goes on there. Nothing is tried twice, and trouble is an
/// answer, not an exception; only the caller's token throws.
/// </summary>
public sealed class Http : IDisposable
{
    const long mostBytes = 64 << 20;

    HttpClient client;

    internal Http() =>
        client = Make(
            new SocketsHttpHandler
            {
                Proxy = new OutsideProxy(),
                PooledConnectionLifetime = TimeSpan.FromMinutes(10),
                AutomaticDecompression = DecompressionMethods.All,
                ConnectCallback = QuickestAddress.Connect,
                SslOptions = { RemoteCertificateValidationCallback = certificates.Accept },
            }
        );

    /// <summary>Of servers that belong to other players. Whoever else connects to them asks it too.</summary>
    public PinnedCertificates certificates { get; } = new();

    /// <summary>Tests put a server of their own here.</summary>
    public void Use(HttpMessageHandler handler)
    {
        client.Dispose();
        client = Make(handler);
    }

    public Task<HttpAnswer> Get(string address, IEnumerable<(string name, string value)>? headers = null, CancellationToken cancel = default) =>
        Send(HttpMethod.Get, address, null, null, headers, cancel);

    public Task<HttpAnswer> Post(
        string address,
        byte[] body,
        string contentType = "application/json",
        IEnumerable<(string name, string value)>? headers = null,
        CancellationToken cancel = default
    ) => Send(HttpMethod.Post, address, body, contentType, headers, cancel);

    public Task<HttpAnswer> Put(
        string address,
        byte[] body,
        string contentType = "application/json",
        IEnumerable<(string name, string value)>? headers = null,
        CancellationToken cancel = default
    ) => Send(HttpMethod.Put, address, body, contentType, headers, cancel);

    public void Dispose() => client.Dispose();

    static HttpClient Make(HttpMessageHandler handler) => new(handler) { Timeout = TimeSpan.FromSeconds(30), MaxResponseContentBufferSize = mostBytes };

    async Task<HttpAnswer> Send(
        HttpMethod method,
        string address,
        byte[]? body,
        string? contentType,
        IEnumerable<(string name, string value)>? headers,
        CancellationToken cancel
    )
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.Scheme is not ("https" or "http"))
            return Failed($"\"{address}\" is no web address.");
        using var request = new HttpRequestMessage(method, uri);
        if (body != null)
        {
            request.Content = new ByteArrayContent(body);
            request.Content.Headers.ContentType = MediaTypeHeaderValue.Parse(contentType!);
        }
        foreach (var (name, value) in headers ?? [])
            if (!request.Headers.TryAddWithoutValidation(name, value))
                request.Content?.Headers.TryAddWithoutValidation(name, value);
        try
        {
            // Off the main thread: once the game has ended nothing goes on there, and nobody would hear of a failure.
            using var response = await client.SendAsync(request, cancel).ConfigureAwait(false);
            byte[] bytes = await response.Content.ReadAsByteArrayAsync(cancel).ConfigureAwait(false);
            int status = (int)response.StatusCode;
            return response.IsSuccessStatusCode
                ? new HttpAnswer(HttpOutcome.Success, status, bytes, "")
                : new HttpAnswer(HttpOutcome.HttpError, status, bytes, $"{status} {response.ReasonPhrase}");
        }
        catch (OperationCanceledException) when (!cancel.IsCancellationRequested)
        {
            return Failed($"{uri.Host} did not answer in time.");
        }
        catch (Exception e) when (e is HttpRequestException or IOException)
        {
            return Failed(e.Message);
        }
    }

    static HttpAnswer Failed(string error) => new(HttpOutcome.NoConnection, -1, [], error);
}
