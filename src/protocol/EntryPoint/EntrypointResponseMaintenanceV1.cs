using System.Text.Json.Serialization;

namespace Cindermoor.Interop.EntryPoint.V1;

public sealed class EntrypointResponseMaintenanceV1
{
    [JsonPropertyName("duration")]
    public TimeSpan Duration { get; set; }

    [JsonPropertyName("startTime")]
    public DateTimeOffset StartTime { get; set; }

    public EntrypointResponseMaintenanceV1() { }

    public EntrypointResponseMaintenanceV1(TimeSpan duration, DateTimeOffset startTime)
    {
        Duration = duration;
        StartTime = startTime;
    }
}
