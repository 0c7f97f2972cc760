namespace Orrery.Meta;

/// <summary>What this floor has authored under <c>content/</c>. What can be had, and for how much, is the server's.</summary>
public static class MetaFiles
{
    /// <summary>Once for an engine, before the first load.</summary>
    public static void Register(Assets assets)
    {
        assets.types.AddSingle<CurrencyConfig>();
        assets.types.AddSingle<ElixirsConfig>();
        assets.types.AddSingle<ExpeditionsConfig>();
        assets.types.AddSingle<LeaderboardsConfig>();
        assets.types.AddSingle<LeaguesConfig>();
        assets.types.AddSingle<ProfileConfig>();
        assets.types.AddSingle<QuestsConfig>();
        assets.types.AddSingle<RewardsConfig>();
    }
}
