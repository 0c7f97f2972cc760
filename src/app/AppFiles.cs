using Loam.Analytics;

namespace Orrery.App;

/// <summary>What this floor has authored under <c>content/</c>.</summary>
public static class AppFiles
{
    /// <summary>Once for an engine, before the first load.</summary>
    public static void Register(Assets assets)
    {
        assets.types.AddSingle<NetworkConfig>();
        assets.types.AddSingle<AnalyticsConfig>();
    }
}
