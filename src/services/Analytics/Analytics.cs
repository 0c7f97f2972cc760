namespace Loam.Analytics;

/// <summary>Reports events to all analytics services. Does nothing without a system.</summary>
public static class Analytics
{
    /// <summary>Set by the program, which also initializes and ends it.</summary>
    public static AnalyticsSystem? instance { get; set; }

    public static void AddEvent(Data data) => instance?.AddEvent(data);

    public static void AddEvent(string name) => instance?.AddEvent(Data.Default.SetName(name));

    public static void SetUserId(string userId) => instance?.SetUserId(userId);

    public static void SetDefaultParameters(DefaultParameters data) => instance?.SetDefaultParameters(data);

    public static void SetConversionDataCampaign(string campaign) => instance?.SetConversionDataCampaign(campaign);

    public static string? GetConversionDataCampaign() => instance?.GetConversionDataCampaign();
}
