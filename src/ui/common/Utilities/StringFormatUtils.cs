using Orrery.App;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>Formats numbers for all screens.</summary>
public static class StringFormatUtils
{
    static readonly string[] itemTiers = ["", "I", "II", "III", ""];

    /// <summary>12,480: used for trophies and scores, too.</summary>
    public static string Number(int value) => PriceFormatHelper.ToFormattedString(value, isShortFormat: false);

    /// <summary>300/1,500: done and total.</summary>
    public static string Progress(int done, int all) => $"{Number(done)}/{Number(all)}";

    public static string TierToString(int tier) => itemTiers[tier];

    /// <summary>Empty for unknown units.</summary>
    public static string UnitTypeToTierString(Orrery.Gameplay.UnitType unitType) =>
        ServerConfigs.units.GetUnitConfig(unitType, out var config) ? TierToString(config.Tier) : "";

    public static string LeagueToString(int league) => MetagameUtils.ToRomanNumeral(league);
}
