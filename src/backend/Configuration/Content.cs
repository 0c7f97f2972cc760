using Backend.Accounts;
using Cindermoor.Interop;

namespace Backend.Configuration;

/// <summary>Everything that is authored for the server, as it stands in the files.</summary>
/// <param name="Tables">The configuration that the clients get.</param>
/// <param name="Server">What the server keeps to itself.</param>
/// <param name="NewPlayer">The holdings of an account on its first day.</param>
internal sealed record Content(ConfigDbProto Tables, ServerSettings Server, PlayerState NewPlayer)
{
    /// <exception cref="ContentException">A file is missing, can't be read or contradicts another.</exception>
    public static Content Load(string folder)
    {
        var tables = new ConfigDbProto
        {
            Settings = ContentFile.Read<SettingsConfigProto>(folder, "settings"),
            Units = ContentFile.Read<UnitsConfigProto>(folder, "units"),
            Rewards = ContentFile.Read<RewardsConfigProto>(folder, "rewards"),
            Lords = ContentFile.Read<LordsConfigProto>(folder, "lords"),
            Upgrades = ContentFile.Read<CardUpgradesConfigProto>(folder, "upgrades"),
            Leagues = ContentFile.Read<LeaguesConfigProto>(folder, "leagues"),
            Quests = ContentFile.Read<QuestsConfigProto>(folder, "quests"),
            Leaderboard = ContentFile.Read<LeaderboardConfigProto>(folder, "leaderboard"),
            RankUp = ContentFile.Read<RankUpConfigProto>(folder, "rank-up"),
            Shop = ContentFile.Read<ShopConfigProto>(folder, "shop"),
            Castle = ContentFile.Read<CastlesConfigProto>(folder, "castles"),
            Expeditions = ContentFile.Read<ExpeditionsConfigProto>(folder, "expeditions"),
        };
        var content = new Content(
            tables, ContentFile.Read<ServerSettings>(folder, "server"), ContentFile.Read<PlayerState>(folder, "new-player"));

        var faults = ContentCheck.FindFaults(content);
        return faults.Count == 0 ? content : throw new ContentException(faults);
    }
}
