using System.Diagnostics.CodeAnalysis;

namespace Orrery.App;

public static class UnitsConfigExtensions
{
    public static bool GetUnitConfig(this UnitsConfigProto? unitsConfig, int id, [NotNullWhen(true)] out UnitConfigProto? unitConfig)
    {
        unitConfig = unitsConfig?.Units.FirstOrDefault(unit => unit.Id == id);
        return unitConfig != null;
    }

    public static bool IsType(this UnitsConfigProto? unitsConfig, int id, UnitType type) => unitsConfig.GetUnitConfig(id, out var unit) && unit.Type == type;
}
