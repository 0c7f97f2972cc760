using System.Collections.Frozen;

namespace Backend.Transport;

/// <summary>
/// Finds a call by its whole address. Nearly all addresses here are fixed; routing would take each of them apart, and compile some
/// code for the words of every service after each start.
/// </summary>
internal sealed class KnownAddresses(RequestDelegate next, EndpointDataSource endpoints)
{
    readonly Lazy<FrozenDictionary<(string Method, string Path), Endpoint>> known = new(() => Read(endpoints));

    /// <summary>What it doesn't know is left to routing, which also says what is wrong with it.</summary>
    public Task Invoke(HttpContext http)
    {
        if (known.Value.TryGetValue((http.Request.Method, http.Request.Path.Value ?? ""), out var endpoint))
            http.SetEndpoint(endpoint);
        return next(http);
    }

    static FrozenDictionary<(string Method, string Path), Endpoint> Read(EndpointDataSource endpoints) =>
        endpoints
            .Endpoints.OfType<RouteEndpoint>()
            .Where(static endpoint => endpoint.RoutePattern.Parameters.Count == 0)
            .SelectMany(static endpoint =>
                (endpoint.Metadata.GetMetadata<IHttpMethodMetadata>()?.HttpMethods ?? []).Select(method =>
                    (Method: method, Path: $"/{endpoint.RoutePattern.RawText!.Trim('/')}", endpoint)
                )
            )
            .GroupBy(static entry => (entry.Method, entry.Path))
            .ToFrozenDictionary(static same => same.Key, static same => (Endpoint)same.MinBy(static entry => entry.endpoint.Order).endpoint);
}
