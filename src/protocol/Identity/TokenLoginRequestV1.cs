using System.Text.Json.Serialization;

namespace Cindermoor.Interop.Identity;

public sealed class TokenLoginRequestV1
{
    [JsonPropertyName("token")]
    public string? Token { get; set; }

    public TokenLoginRequestV1() { }

    public TokenLoginRequestV1(string? token)
    {
        Token = token;
    }
}
