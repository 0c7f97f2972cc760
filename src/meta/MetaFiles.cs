namespace Orrery.Meta;

/// <summary>Registers the configs that this layer reads from <c>content/</c>. Offers and prices come from the server.</summary>
public static class MetaFiles
{
    /// <summary>Call it once for each engine, before the first load.</summary>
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
