using System.Text.Json.Serialization;

namespace Cindermoor.Interop.Identity;

public sealed class LoginResponseV2
{
    [JsonPropertyName("authToken")]
    public string? AuthToken { get; set; }

    [JsonPropertyName("expirationTime")]
    public DateTimeOffset ExpirationTime { get; set; }

    public LoginResponseV2() { }

    public LoginResponseV2(string? authToken, DateTimeOffset expirationTime)
    {
        AuthToken = authToken;
        ExpirationTime = expirationTime;
    }
}
