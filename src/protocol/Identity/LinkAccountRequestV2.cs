using System.Text.Json.Serialization;

namespace Cindermoor.Interop.Identity;

public sealed class LinkAccountRequestV2
{
    [JsonPropertyName("authToken")]
    public string? AuthToken { get; set; }

    [JsonPropertyName("authAccountCredentials")]
    public AuthAccountCredentialsV2 AuthAccountCredentials { get; set; } = new();

    public LinkAccountRequestV2() { }

    public LinkAccountRequestV2(string? authToken, AuthAccountCredentialsV2 authAccountCredentials)
    {
        AuthToken = authToken;
        AuthAccountCredentials = authAccountCredentials;
    }
}
