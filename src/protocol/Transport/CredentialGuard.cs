using System.Net;

namespace Cindermoor.Interop.Transport;

/// <summary>Refuses a call that would carry a session token readable over the network.</summary>
internal sealed class CredentialGuard(HttpMessageHandler next) : DelegatingHandler(next)
{
    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        if (request.Headers.NonValidated.Contains("authorization") && !UriUtilities.MayCarryCredentials(request.RequestUri!))
        {
            throw new HttpRequestException(
                $"A session token doesn't travel unencrypted to {request.RequestUri!.Host}. Use https, or allow plain credentials.",
                null, HttpStatusCode.Unauthorized);
        }
        return base.SendAsync(request, cancellation);
    }
}
