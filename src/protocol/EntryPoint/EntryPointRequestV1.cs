using System.Text.Json.Serialization;

namespace Cindermoor.Interop.EntryPoint.V1;

/// <summary>Sent as the query of a GET, not as a body.</summary>
public sealed class EntryPointRequestV1
{
    [JsonPropertyName("platform")]
    public ClientPlatform Platform { get; set; }

    [JsonPropertyName("clientVersion")]
    public string ClientVersion { get; set; } = "";

    [JsonPropertyName("serverVersion")]
    public string ServerVersion { get; set; } = "";

    [JsonPropertyName("environment")]
    public string Environment { get; set; } = "";

    [JsonPropertyName("bypassMaintenance")]
    public bool BypassMaintenance { get; set; }

    public EntryPointRequestV1() { }

    public EntryPointRequestV1(ClientPlatform platform, string clientVersion, string serverVersion, string environment, bool bypassMaintenance)
    {
        Platform = platform;
        ClientVersion = clientVersion;
        ServerVersion = serverVersion;
        Environment = environment;
        BypassMaintenance = bypassMaintenance;
    }
}
