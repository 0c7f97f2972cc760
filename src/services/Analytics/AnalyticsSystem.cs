using Hollin;

namespace Loam.Analytics;

/// <summary>Passes events to all services. A service that fails doesn't affect the others.</summary>
public sealed class AnalyticsSystem
{
    const int MaxWaiting = 256;

    readonly List<AnalyticsService> services = [],
        activeServices = [];
    readonly HashSet<AnalyticsService> failed = [];
    readonly Queue<Data> waiting = [];
    DefaultParameters defaultParameters;
    string? unsentUserId,
        conversionDataCampaign;

    /// <summary>The preference is 1 once the player has given consent. Until then, events are kept and not sent.</summary>
    public const string CONSENT = "LocalUser.GDPR";

    static bool hasConsent => Engine.current.preferences.GetInt(CONSENT) == 1;

    /// <summary>At least one service receives the events.</summary>
    public bool isRecording => activeServices.Count > 0;

    public void AddService(AnalyticsService service) => services.Add(service);

    public void Initialize()
    {
        activeServices.Clear();
        activeServices.AddRange(services.Where(static service => service.IsSupported()));
        ForEach(static service => service.OnConstruct());
        activeServices.RemoveAll(failed.Contains);
    }

    public void DeInitialize() => ForEach(service => service.OnDeconstruct());

    public void OnApplicationPause(bool pause) => ForEach(service => service.OnApplicationPause(pause));

    public void OnApplicationQuit() => ForEach(service => service.OnApplicationQuit());

    public void SetDefaultParameters(DefaultParameters data) => defaultParameters = data;

    public void SetConversionDataCampaign(string? campaign) => conversionDataCampaign = campaign;

    public string? GetConversionDataCampaign() => conversionDataCampaign;

    public void SetUserId(string id)
    {
        unsentUserId = id;
        SendWaiting();
    }

    public void AddEvent(Data data)
    {
        data = data.AddData(defaultParameters);
        if (!string.IsNullOrEmpty(conversionDataCampaign))
            data = data.AddData("player_install_source", conversionDataCampaign);
        waiting.Enqueue(hasConsent ? data : data.SetTime(Engine.current.time.utcNow));
        if (waiting.Count > MaxWaiting)
            waiting.Dequeue();
        SendWaiting();
    }

    /// <summary>Call it when the player gives consent: events that were kept until then are sent.</summary>
    public void SendWaiting()
    {
        if (!hasConsent)
            return;
        if (unsentUserId is { } id)
            ForEach(service => service.SetUserId(id));
        unsentUserId = null;
        while (waiting.TryDequeue(out var data))
            ForEach(service => service.AddEvent(data));
    }

    void ForEach(Action<AnalyticsService> call)
    {
        foreach (var service in activeServices)
        {
            try
            {
                call(service);
            }
            catch (Exception e)
            {
                if (failed.Add(service))
                    Log.Exception(e);
            }
        }
    }
}
