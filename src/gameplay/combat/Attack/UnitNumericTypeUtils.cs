namespace Orrery.Gameplay;

[Flags]
public enum UnitPlayableType : byte
{
    Unit = 1,
    Building = 2,
}

public static class UnitNumericTypeUtils
{
    // Unit types whose last three digits are below this are buildings.
    const int firstFighterNumber = 100;

    public static UnitPlayableType GetUnitPlayableType(int unitTypeId) =>
        unitTypeId % 1000 < firstFighterNumber ? UnitPlayableType.Building : UnitPlayableType.Unit;
}
