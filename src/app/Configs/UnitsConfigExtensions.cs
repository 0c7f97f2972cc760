using System.Diagnostics.CodeAnalysis;

namespace Orrery.App;

public static class UnitsConfigExtensions
{
    public static bool GetUnitConfig(this UnitsConfigProto? unitsConfig, int id, [NotNullWhen(true)] out UnitConfigProto? unitConfig)
    {
        unitConfig = unitsConfig?.Units.FirstOrDefault(unit => unit.Id == id);
        return unitConfig != null;
    }

    /// <summary>The types of all fighters that players can have, each once, whatever rarities it has.</summary>
    /// <param name="tier">Of one row of the deck, from 1; 0 for all.</param>
    public static int[] GetFighters(this UnitsConfigProto? unitsConfig, int tier = 0) =>
        [
            .. (unitsConfig?.Units ?? [])
                .Where(unit => unit.Type == UnitType.Unit && (tier == 0 || unit.Tier == tier))
                .Select(static unit => unit.TypeId)
                .Distinct(),
        ];

    public static bool IsType(this UnitsConfigProto? unitsConfig, int id, UnitType type) => unitsConfig.GetUnitConfig(id, out var unit) && unit.Type == type;
}
