namespace Cindermoor.Interop.Transport;

/// <summary>
/// Reports a server's shutdown as a lost connection, after which a call can be repeated. The server announces it with the code for "no error", which
/// calls would otherwise report as an internal error.
/// </summary>
internal sealed class ServerShutdownHandler(HttpMessageHandler connections) : DelegatingHandler(connections)
{
    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        try
        {
            return await base.SendAsync(request, cancellation).ConfigureAwait(false);
        }
        catch (HttpRequestException failure) when (failure.InnerException is HttpProtocolException { ErrorCode: 0 })
        {
            // Without the original exception, because the channel would derive the call's status from it.
            throw new HttpRequestException(HttpRequestError.ConnectionError, "The server has shut down.", new IOException(failure.Message));
        }
    }
}
