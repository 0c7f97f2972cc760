namespace Orrery.Gameplay;

[Flags]
public enum UnitPlayableType : byte
{
    Unit = 1,
    Building = 2,
}

public static class UnitNumericTypeUtils
{
    // Kinds below it are buildings.
    const int firstFigure = 100;

    public static UnitPlayableType GetUnitPlayableType(int unitTypeId) => unitTypeId % 1000 < firstFigure ? UnitPlayableType.Building : UnitPlayableType.Unit;
}
