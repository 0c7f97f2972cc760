using Orrery.App;

namespace Orrery;

/// <summary>Answers the battle's keys of unit types from the designers' tables.</summary>
static class UnitTypeTable
{
    public static void Register(Assets assets)
    {
        GDTables.Register(assets);
        GDUnitType.find = Find;
    }

    static UnitType? Find(int table, string key)
    {
        // The game's start activates the tables, but tests and tools begin with a battle.
        if (GDSystem.GetActive(table) == null)
            GDTables.instance.UseShipped();
        return GDSystem.GetActive(table) is { } system && system.Get(key, out int id) ? new UnitType(id) : null;
    }
}
