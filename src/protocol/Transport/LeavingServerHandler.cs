namespace Cindermoor.Interop.Transport;

/// <summary>
/// A server that shuts down takes its leave with a code that means "no error", which a call would report as an internal
/// one. For the caller it is a lost connection like any other: he may try again.
/// </summary>
internal sealed class LeavingServerHandler(HttpMessageHandler connections) : DelegatingHandler(connections)
{
    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        try
        {
            return await base.SendAsync(request, cancellation).ConfigureAwait(false);
        }
        catch (HttpRequestException failure) when (failure.InnerException is HttpProtocolException { ErrorCode: 0 })
        {
            // Without the cause, since the status is taken from it.
            throw new HttpRequestException(HttpRequestError.ConnectionError, "The server has shut down.", new IOException(failure.Message));
        }
    }
}
