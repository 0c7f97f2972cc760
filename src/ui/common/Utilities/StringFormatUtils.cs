using Orrery.App;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>Numbers as all screens write them.</summary>
public static class StringFormatUtils
{
    static readonly string[] itemTiers = ["", "I", "II", "III", ""];

    /// <summary>12,480: trophies and scores look like money.</summary>
    public static string Number(int value) => PriceFormatHelper.ToFormattedString(value, isShortFormat: false);

    /// <summary>300/1,500: what is done, and all there is to do.</summary>
    public static string Progress(int done, int all) => $"{Number(done)}/{Number(all)}";

    public static string TierToString(int tier) => itemTiers[tier];

    /// <summary>Empty for a unit that the configuration doesn't know.</summary>
    public static string UnitTypeToTierString(Orrery.Gameplay.UnitType unitType) =>
        ServerConfigs.units.GetUnitConfig(unitType, out var config) ? TierToString(config.Tier) : "";

    public static string LeagueToString(int league) => MetagameUtils.ToRomanNumeral(league);
}
