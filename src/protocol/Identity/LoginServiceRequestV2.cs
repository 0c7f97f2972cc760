using System.Text.Json.Serialization;

namespace Cindermoor.Interop.Identity;

public sealed class LoginServiceRequestV2
{
    [JsonPropertyName("deviceInfo")]
    public DeviceInfoV2? DeviceInfo { get; set; }

    [JsonPropertyName("authAccountCredentials")]
    public AuthAccountCredentialsV2 AuthAccountCredentials { get; set; } = new();

    public LoginServiceRequestV2() { }

    public LoginServiceRequestV2(DeviceInfoV2? deviceInfo, AuthAccountCredentialsV2 authAccountCredentials)
    {
        DeviceInfo = deviceInfo;
        AuthAccountCredentials = authAccountCredentials;
    }
}
