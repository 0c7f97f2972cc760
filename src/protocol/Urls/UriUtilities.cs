namespace Cindermoor.Interop;

/// <summary>Picks one of the addresses that a server offers for a service.</summary>
public static class UriUtilities
{
    public static List<Uri> GetUrlsForScheme(IEnumerable<Uri> urls, string scheme) => urls.Where(url => url.Scheme == scheme).ToList();

    /// <summary>Returns the fitting addresses, and throws if there are none.</summary>
    public static IReadOnlyList<Uri> GetUrls(IEnumerable<Uri> urls, SchemePreferences preference) =>
        preference switch
        {
            SchemePreferences.OnlyHttp => Select(urls, "Http scheme is not available", Uri.UriSchemeHttp),
            SchemePreferences.PreferHttp => Select(urls, "Both schemes are not available", Uri.UriSchemeHttp, Uri.UriSchemeHttps),
            SchemePreferences.OnlyHttps => Select(urls, "Https scheme is not available", Uri.UriSchemeHttps),
            SchemePreferences.PreferHttps => Select(urls, "Both schemes are not available", Uri.UriSchemeHttps, Uri.UriSchemeHttp),
            _ => throw new ArgumentException($"Wrong scheme preferences {preference}"),
        };

    /// <summary>One of the fitting addresses, each equally likely, so that clients spread over the servers.</summary>
    public static Uri GetUrl(IEnumerable<Uri> urls, SchemePreferences preference)
    {
        var list = GetUrls(urls, preference);
        return list[Random.Shared.Next(list.Count)];
    }

    /// <summary>
    /// Whether a session token or a login may travel to this address: over https, or without leaving the machine.
    /// </summary>
    public static bool MayCarryCredentials(Uri url) => url.Scheme == Uri.UriSchemeHttps || (url.Scheme == Uri.UriSchemeHttp && url.IsLoopback);

    internal static IEnumerable<Uri> Parse(IEnumerable<string> urls) => urls.Select(url => new Uri(url, UriKind.Absolute));

    static List<Uri> Select(IEnumerable<Uri> urls, string failure, params ReadOnlySpan<string> schemes)
    {
        foreach (string scheme in schemes)
        {
            var list = GetUrlsForScheme(urls, scheme);
            if (list.Count > 0)
                return list;
        }
        throw new InvalidOperationException(failure);
    }
}
