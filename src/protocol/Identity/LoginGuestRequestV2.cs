using System.Text.Json.Serialization;

namespace Cindermoor.Interop.Identity;

public sealed class LoginGuestRequestV2
{
    [JsonPropertyName("deviceInfo")]
    public DeviceInfoV2? DeviceInfo { get; set; }

    public LoginGuestRequestV2() { }

    public LoginGuestRequestV2(DeviceInfoV2? deviceInfo)
    {
        DeviceInfo = deviceInfo;
    }
}
