using Hollin;

namespace Loam.Analytics;

/// <summary>Where the game's events go. As it is authored here, they go nowhere.</summary>
public sealed class AnalyticsConfig : SingleConfig<AnalyticsConfig>
{
    public TrellicAnalyticsService.Settings tracker = new();
}
