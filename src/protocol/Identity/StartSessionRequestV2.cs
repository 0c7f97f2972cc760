using System.Text.Json.Serialization;

namespace Cindermoor.Interop.Identity;

public sealed class StartSessionRequestV2
{
    [JsonPropertyName("authToken")]
    public string? AuthToken { get; set; }

    [JsonPropertyName("deviceInfo")]
    public DeviceInfoV2? DeviceInfo { get; set; }

    /// <summary>The player knows that a battle on another machine ends with it.</summary>
    [JsonPropertyName("leavesBattle")]
    public bool LeavesBattle { get; set; }

    public StartSessionRequestV2() { }

    public StartSessionRequestV2(string? authToken, DeviceInfoV2? deviceInfo)
    {
        AuthToken = authToken;
        DeviceInfo = deviceInfo;
    }
}
