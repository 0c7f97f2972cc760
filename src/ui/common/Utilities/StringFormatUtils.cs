using Orrery.Configs;
using Orrery.Utils;

namespace Orrery.UI;

/// <summary>Numbers as all screens write them.</summary>
public static class StringFormatUtils
{
    static readonly string[] itemTiers = ["", "I", "II", "III", ""];
    static readonly string[] leagueNumbers = ["", "I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X"];

    /// <summary>12,480: trophies and scores look like money.</summary>
    public static string Number(int value) => PriceFormatHelper.ToFormattedString(value, isShortFormat: false);

    /// <summary>300/1,500: what is done, and all there is to do.</summary>
    public static string Progress(int done, int all) => $"{Number(done)}/{Number(all)}";

    public static string TierToString(int tier) => itemTiers[tier];

    /// <summary>Empty for a unit that the configuration doesn't know.</summary>
    public static string UnitTypeToTierString(Orrery.Gameplay.UnitType unitType) =>
        ServerConfigs.units.GetUnitConfig(unitType, out var config) ? TierToString(config.Tier) : "";

    public static string LeagueToString(int league) => league < leagueNumbers.Length ? leagueNumbers[league] : Roman(league);

    /// <summary>Any number from 1 on.</summary>
    public static string Roman(int number)
    {
        var text = new System.Text.StringBuilder();
        foreach (var (value, letters) in romanParts)
            for (; number >= value; number -= value)
                text.Append(letters);
        return text.ToString();
    }

    static readonly (int, string)[] romanParts =
    [
        (1000, "M"),
        (900, "CM"),
        (500, "D"),
        (400, "CD"),
        (100, "C"),
        (90, "XC"),
        (50, "L"),
        (40, "XL"),
        (10, "X"),
        (9, "IX"),
        (5, "V"),
        (4, "IV"),
        (1, "I"),
    ];
}
