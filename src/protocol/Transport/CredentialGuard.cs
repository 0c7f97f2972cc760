using System.Net;

namespace Cindermoor.Interop.Transport;

/// <summary>
/// Refuses calls that would send a session token unencrypted over the network. It also hides the next handler from the channel, which would otherwise
/// open connections by itself and, after a failure, wait up to two minutes before it tries again.
/// </summary>
internal sealed class CredentialGuard(HttpMessageHandler connections, bool allowPlain) : HttpMessageHandler
{
    readonly HttpMessageInvoker next = new(connections);

    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        bool isSafe = allowPlain || UriUtilities.MayCarryCredentials(request.RequestUri!);
        if (!isSafe && request.Headers.NonValidated.Contains("authorization"))
        {
            throw new HttpRequestException(
                $"A session token can't be sent unencrypted to {request.RequestUri!.Host}. Use https, or allow plain credentials.",
                null,
                HttpStatusCode.Unauthorized
            );
        }
        return next.SendAsync(request, cancellation);
    }

    protected override void Dispose(bool disposing)
    {
        if (disposing)
            next.Dispose();
        base.Dispose(disposing);
    }
}
