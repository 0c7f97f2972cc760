using System.Globalization;
using System.Text.Json;

namespace Loam.Analytics;

/// <summary>The functions of the attribution firm's library for phones.</summary>
public interface IMobileAttribution
{
    bool isDebug { set; }

    /// <param name="callbacks">Receives the campaign through which the player came.</param>
    void Start(string devKey, string appID, IAttributionCallbacks callbacks);

    void Stop();
    void SetCustomerUserId(string userId);
    void SendEvent(string name, IReadOnlyDictionary<string, string> values);
}

/// <summary>Called on the main thread.</summary>
public interface IAttributionCallbacks
{
    void OnConversionDataSuccess(string json);
    void OnConversionDataFail(string error);
    void OnAppOpenAttribution(string data);
}

/// <param name="platform">The platform of the running program. Without settings for it the service doesn't start.</param>
public sealed class MobileAttributionService(
    IMobileAttribution library,
    string platform,
    IReadOnlyList<MobileAttributionService.PlatformConfig> configs,
    bool isDebug
) : AnalyticsService, IAttributionCallbacks
{
    bool isInitialized;

    public readonly record struct PlatformConfig(string platform, string devKey, string appID);

    public override void OnConstruct()
    {
        foreach (var config in configs)
        {
            if (config.platform != platform)
                continue;
            library.isDebug = isDebug;
            library.Start(config.devKey, config.appID, this);
            isInitialized = true;
            return;
        }
    }

    public override void OnDeconstruct()
    {
        if (isInitialized)
            library.Stop();
        isInitialized = false;
    }

    public override void SetUserId(string userId) => library.SetCustomerUserId(userId);

    public override void AddEvent<T>(T data)
    {
        if (isInitialized)
            library.SendEvent(
                data.GetName(),
                (data.GetDictionary() ?? new Dictionary<string, object>()).ToDictionary(
                    static entry => entry.Key,
                    static entry => Convert.ToString(entry.Value, CultureInfo.InvariantCulture) ?? ""
                )
            );
    }

    public void OnConversionDataSuccess(string json) =>
        Analytics.SetConversionDataCampaign(ReadCampaign(json) is { Length: > 0 } campaign ? campaign : "UNKNOWN_CAMPAIGN");

    public void OnConversionDataFail(string error)
    {
        Analytics.SetConversionDataCampaign("AF_ERROR");
        Analytics.AddEvent(Data.Default.SetName("conversion_data_error").AddData("error", error));
    }

    public void OnAppOpenAttribution(string data) => Analytics.AddEvent(Data.Default.SetName("app_open_attribution").AddData("data", data));

    static string? ReadCampaign(string json)
    {
        try
        {
            using var document = JsonDocument.Parse(json);
            return
                document.RootElement is { ValueKind: JsonValueKind.Object } root
                && root.TryGetProperty("campaign", out var campaign)
                && campaign.ValueKind == JsonValueKind.String
                ? campaign.GetString()
                : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }
}
