namespace Orrery.Meta;

/// <summary>Looks of the leaderboard, and limits of its divisions in battles.</summary>
[SingleConfigResource("configs/Meta/LeaderboardsConfig")]
public sealed class LeaderboardsConfig : SingleConfig<LeaderboardsConfig>
{
    public LeaderboardConfig[] leaderboardConfigs = [];
    public DivisionBuildingStrength[] buildingPowers = [];

    /// <summary>How many perks cards keep, with one entry per rarity. Without an entry, they lose all perks.</summary>
    public PerksCount[] perksCount = [];

    /// <summary>If the player's own rank is beyond this one, their row only shows that, such as ">1,000"; -1 for no limit.</summary>
    public int limitPlace = -1;

    /// <summary>The latest look that has started, else the first.</summary>
    public LeaderboardConfig GetLeaderboardSeasonConfig(int targetSeason)
    {
        var begun = leaderboardConfigs.Where(config => config.seasonFrom <= targetSeason).ToArray();
        return begun.Length > 0 ? begun.MaxBy(config => config.seasonFrom) : leaderboardConfigs.FirstOrDefault();
    }

    public bool GetBuildingPowerConfig(int level, out DivisionBuildingStrength config)
    {
        int index = Array.FindIndex(buildingPowers, entry => entry.buildingLevel == level);
        config = index < 0 ? default : buildingPowers[index];
        return index >= 0;
    }

    public int GetPerksMaxCount(Rarity rarity) => Array.Find(perksCount, entry => entry.unitRarity == rarity).count;

    public struct LeaderboardConfig
    {
        /// <summary>The first season with this look.</summary>
        public int seasonFrom;

        /// <summary>Colour of the sea behind the table.</summary>
        public Color background;
    }

    public struct DivisionBuildingStrength
    {
        public int buildingLevel;

        /// <summary>The strength shown for this level.</summary>
        public int buildingPower;
    }

    public struct PerksCount
    {
        /// <summary>The division's highest rarity.</summary>
        public Rarity unitRarity;

        /// <summary>How many perks a card keeps in its battles.</summary>
        public int count;
    }
}
