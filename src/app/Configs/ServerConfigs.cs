namespace Orrery.App;

/// <summary>
/// The game's tuning as the server sends it, see <see cref="SetRemoteConfigs"/>. Everything is absent before the first
/// start has got that far. Main thread only.
/// </summary>
public static partial class ServerConfigs
{
    public static UnitsConfigProto? units { get; private set; }
    public static LordsConfigProto? lords { get; private set; }
    public static CardUpgradesConfigProto? cardUpgrades { get; private set; }
    public static RewardsConfigProto? rewards { get; private set; }
    public static QuestsConfigProto? quests { get; private set; }
    public static LeaguesConfigProto? leagues { get; private set; }
    public static LeaderboardConfigProto? leaderboard { get; private set; }
    public static SettingsConfigProto? settings { get; private set; }
    public static RankUpConfigProto? rankUp { get; private set; }
    public static ShopConfigProto? shop { get; private set; }
    public static CastlesConfigProto? castles { get; private set; }
    public static ExpeditionsConfigProto? expeditions { get; private set; }

    /// <summary>Told again with each new configuration.</summary>
    public static ObservableValue<bool> configsFetched { get; } = new(false);

    /// <summary>Keeps the message's tables; nobody may change them afterwards.</summary>
    public static void SetRemoteConfigs(ConfigDbProto configs)
    {
        units = configs.Units;
        lords = configs.Lords;
        cardUpgrades = configs.Upgrades;
        rewards = configs.Rewards;
        quests = configs.Quests;
        leagues = configs.Leagues;
        leaderboard = configs.Leaderboard;
        settings = configs.Settings;
        rankUp = configs.RankUp;
        shop = configs.Shop;
        castles = configs.Castle;
        expeditions = configs.Expeditions;
        configsFetched.Value = true;
    }
}
