using Loam.Analytics;

namespace Orrery.Meta;

public static class MetagameAnalytics
{
    const string FirstNftReceived = "FirstNftReceived";

    /// <summary>Reports the first collectible, once for each device.</summary>
    public static void OnHasAnyNft()
    {
        var preferences = Engine.current.preferences;
        if (preferences.Has(FirstNftReceived))
            return;
        preferences.Set(FirstNftReceived, 1);
        preferences.Save();
        Analytics.AddEvent("first_nft");
    }
}
