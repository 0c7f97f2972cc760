using System.Text.Json.Serialization;

namespace Cindermoor.Interop.Identity;

public sealed class DeviceInfoV2
{
    [JsonPropertyName("deviceId")]
    public string? DeviceId { get; set; }

    [JsonPropertyName("deviceModel")]
    public string? DeviceModel { get; set; }

    [JsonPropertyName("platform")]
    public Platform Platform { get; set; }

    [JsonPropertyName("playerInstallSource")]
    public string? PlayerInstallSource { get; set; }

    public DeviceInfoV2() { }

    public DeviceInfoV2(string? deviceId, string? deviceModel, Platform platform, string? playerInstallSource)
    {
        DeviceId = deviceId;
        DeviceModel = deviceModel;
        Platform = platform;
        PlayerInstallSource = playerInstallSource;
    }
}
