namespace Orrery.Gameplay.Common.Utils;

public static class PerksUtils
{
    /// <summary>The same unit, whatever its rarity.</summary>
    public static bool IsUnitTypeFits(UnitType type1, UnitType type2) => type1.id % 1000 == type2.id % 1000;
}
