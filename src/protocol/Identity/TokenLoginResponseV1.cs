using System.Text.Json.Serialization;

namespace Cindermoor.Interop.Identity;

public sealed class TokenLoginResponseV1
{
    [JsonPropertyName("token")]
    public string? Token { get; set; }

    [JsonPropertyName("expirationTimeMilliseconds")]
    public int ExpirationTimeMilliseconds { get; set; }

    public TokenLoginResponseV1() { }

    public TokenLoginResponseV1(string? token, int expirationTimeMilliseconds)
    {
        Token = token;
        ExpirationTimeMilliseconds = expirationTimeMilliseconds;
    }
}
