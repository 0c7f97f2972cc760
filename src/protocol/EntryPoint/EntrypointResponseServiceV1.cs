using System.Text.Json.Serialization;

namespace Cindermoor.Interop.EntryPoint.V1;

/// <summary>The addresses of one server.</summary>
public class EntrypointResponseServiceV1
{
    [JsonPropertyName("urls")]
    public string[] Urls { get; set; } = [];

    public EntrypointResponseServiceV1() { }

    public EntrypointResponseServiceV1(string[] urls)
    {
        Urls = urls;
    }

    public IReadOnlyList<Uri> GetUrls(SchemePreferences preference) => UriUtilities.GetUrls(UriUtilities.Parse(Urls), preference);

    public Uri GetUrl(SchemePreferences preference) => UriUtilities.GetUrl(UriUtilities.Parse(Urls), preference);

    public override string ToString() => $"{nameof(EntrypointResponseServiceV1)}[urls={string.Join(',', Urls)}]";
}
