using System.Text.Json.Serialization;

namespace Cindermoor.Interop.Identity;

public sealed class StartSessionRequestV2
{
    [JsonPropertyName("authToken")]
    public string? AuthToken { get; set; }

    [JsonPropertyName("deviceInfo")]
    public DeviceInfoV2? DeviceInfo { get; set; }

    public StartSessionRequestV2() { }

    public StartSessionRequestV2(string? authToken, DeviceInfoV2? deviceInfo)
    {
        AuthToken = authToken;
        DeviceInfo = deviceInfo;
    }
}
