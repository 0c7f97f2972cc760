using System.Text.Json.Serialization;

namespace Cindermoor.Interop.Identity;

public sealed class StartSessionRequestV2
{
    [JsonPropertyName("authToken")]
    public string? AuthToken { get; set; }

    [JsonPropertyName("deviceInfo")]
    public DeviceInfoV2? DeviceInfo { get; set; }

    /// <summary>True if the player has agreed to lose a battle on another machine, which this session ends.</summary>
    [JsonPropertyName("leavesBattle")]
    public bool LeavesBattle { get; set; }

    public StartSessionRequestV2() { }

    public StartSessionRequestV2(string? authToken, DeviceInfoV2? deviceInfo)
    {
        AuthToken = authToken;
        DeviceInfo = deviceInfo;
    }
}
