using Cindermoor.Interop;

namespace Orrery.Gameplay;

// The thousands of a unit type id determine its rarity.
public sealed partial class UnitsFeature
{
    public static Rarity RarityFromUnitThousandIndex(int thousandsIndex) =>
        thousandsIndex switch
        {
            < 2 => Rarity.Common,
            2 => Rarity.Uncommon,
            3 => Rarity.Rare,
            4 => Rarity.Epic,
            5 => Rarity.Legendary,
            6 => Rarity.Mystic,
            7 or 8 => Rarity.Common,
            9 => Rarity.Basic,
            _ => throw new ArgumentOutOfRangeException(nameof(thousandsIndex), thousandsIndex, "Must be in range 0-9"),
        };

    public static int ThousandIndexFromRarity(Rarity rarity) =>
        rarity switch
        {
            Rarity.Basic => 9,
            Rarity.Uncommon => 2,
            Rarity.Rare => 3,
            Rarity.Epic => 4,
            Rarity.Legendary => 5,
            Rarity.Mystic => 6,
            _ => 1,
        };

    /// <summary>Returns the same unit with at most this rarity. Ids without a rarity, such as that of the main base, aren't changed.</summary>
    public static UnitType ClampUnitType(UnitType unitType, Rarity clampRarity)
    {
        if (unitType.id < 1000)
            return unitType;
        var rarity = RarityFromUnitThousandIndex(unitType.id / 1000);
        return unitType.id % 1000 + 1000 * ThousandIndexFromRarity(rarity < clampRarity ? rarity : clampRarity);
    }
}
