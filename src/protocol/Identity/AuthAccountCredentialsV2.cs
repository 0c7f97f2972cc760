using System.Text.Json.Serialization;

namespace Cindermoor.Interop.Identity;

/// <summary>An account at an outside service and the token that the service issued for it.</summary>
public sealed class AuthAccountCredentialsV2
{
    [JsonPropertyName("serviceType")]
    public AuthServiceAccountType ServiceType { get; set; }

    [JsonPropertyName("serviceToken")]
    public string ServiceToken { get; set; } = "";

    public AuthAccountCredentialsV2() { }

    public AuthAccountCredentialsV2(AuthServiceAccountType serviceType, string serviceToken)
    {
        ServiceType = serviceType;
        ServiceToken = serviceToken;
    }
}
