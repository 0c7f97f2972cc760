namespace Cindermoor.Interop;

public sealed partial class ServiceUrl
{
    public IReadOnlyList<Uri> GetUrls(SchemePreferences preference) => UriUtilities.GetUrls(UriUtilities.Parse(Urls), preference);

    public Uri GetUrl(SchemePreferences preference) => UriUtilities.GetUrl(UriUtilities.Parse(Urls), preference);
}
