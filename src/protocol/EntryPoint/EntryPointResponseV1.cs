using System.Text.Json.Serialization;

namespace Cindermoor.Interop.EntryPoint.V1;

public sealed class EntryPointResponseV1
{
    [JsonPropertyName("updateRequired")]
    public bool UpdateRequired { get; set; }

    [JsonPropertyName("updateUrl")]
    public string? UpdateUrl { get; set; }

    /// <summary>Present exactly while the backend is under maintenance.</summary>
    [JsonPropertyName("maintenance")]
    public EntrypointResponseMaintenanceV1? Maintenance { get; set; }

    /// <summary>Serves every game service that has no entry in <see cref="Services"/>.</summary>
    [JsonPropertyName("defaultServer")]
    public EntrypointResponseServiceV1? DefaultServer { get; set; }

    [JsonPropertyName("authenticationServer")]
    public EntrypointResponseServiceV1? AuthenticationServer { get; set; }

    [JsonPropertyName("services")]
    public NamedEntrypointResponseServiceV1[]? Services { get; set; }

    public EntryPointResponseV1() { }

    public EntryPointResponseV1(
        bool updateRequired,
        string? updateUrl,
        EntrypointResponseMaintenanceV1? maintenance,
        EntrypointResponseServiceV1? defaultServer,
        EntrypointResponseServiceV1? authenticationServer,
        NamedEntrypointResponseServiceV1[]? services
    )
    {
        UpdateRequired = updateRequired;
        UpdateUrl = updateUrl;
        Maintenance = maintenance;
        DefaultServer = defaultServer;
        AuthenticationServer = authenticationServer;
        Services = services;
    }

    public static EntryPointResponseV1 WithUnsupported(string? url) => new() { UpdateRequired = true, UpdateUrl = url };

    public static EntryPointResponseV1 WithMaintenance(TimeSpan duration, DateTimeOffset startTime) =>
        new() { Maintenance = new EntrypointResponseMaintenanceV1(duration, startTime) };

    public override string ToString()
    {
        string services = Services is null ? "[]" : string.Join<NamedEntrypointResponseServiceV1>(',', Services);
        return $"{nameof(EntryPointResponseV1)}[update={UpdateRequired},updateUrl={UpdateUrl},"
            + $"defaultServer={DefaultServer},authenticationServer={AuthenticationServer},services={services}]";
    }
}
