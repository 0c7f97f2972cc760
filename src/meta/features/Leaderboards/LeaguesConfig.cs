namespace Orrery.Meta;

/// <summary>Each league's building level and island.</summary>
[SingleConfigResource("configs/Meta/LeaguesConfig")]
public sealed class LeaguesConfig : SingleConfig<LeaguesConfig>
{
    public Leagues[] leaguesConfigs = [];

    public bool GetLeaguesConfig(int league, out Leagues config)
    {
        int index = Array.FindIndex(leaguesConfigs, entry => entry.number == league);
        config = index < 0 ? default : leaguesConfigs[index];
        return index >= 0;
    }

    public struct Leagues
    {
        public int number;

        /// <summary>The level of buildings in open duels of this league's players. The server has the same figures.</summary>
        public int buildingLevel;

        /// <summary>Types of the units on its island on the trophy road, five at most. Without any it has no island.</summary>
        public int[]? people;
    }
}
