using Hollin;

namespace Loam.Analytics;

/// <summary>The addresses to which events are sent. Empty by default, so nothing is sent.</summary>
public sealed class AnalyticsConfig : SingleConfig<AnalyticsConfig>
{
    public TrellicAnalyticsService.Settings tracker = new();
}
