namespace Loam.Analytics;

/// <summary>Where everybody reports what has happened. Does nothing as long as there is no system.</summary>
public static class Analytics
{
    /// <summary>Set by the program; it starts and ends it.</summary>
    public static AnalyticsSystem? instance { get; set; }

    public static void AddEvent(Data data) => instance?.AddEvent(data);

    public static void AddEvent(string name) => instance?.AddEvent(Data.Default.SetName(name));

    public static void SetUserId(string userId) => instance?.SetUserId(userId);

    public static void SetDefaultParameters(DefaultParameters data) => instance?.SetDefaultParameters(data);

    public static void SetConversionDataCampaign(string campaign) => instance?.SetConversionDataCampaign(campaign);

    public static string? GetConversionDataCampaign() => instance?.GetConversionDataCampaign();
}
