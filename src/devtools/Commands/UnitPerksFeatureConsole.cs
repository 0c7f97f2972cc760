using Hollin;
using Hollin.Screens;
using Orrery.Gameplay;

namespace Orrery.Console;

/// <summary>Sets units' perks instead of those of their cards, for battles that are created on this machine.</summary>
public sealed class UnitPerksFeatureConsole : ConsoleModule
{
    public override string Alias => "perks";
    public override string Help => "Perks of units in local battles";

    [ConsoleCommand, QuickLink("Gameplay/_Perks/Print")]
    public static void Print()
    {
        var units = PerksDebugLocalData.GetUnitIds();
        Log.Info(units.Count == 0 ? "There is no override perks" : "Have override perks:");
        foreach (int unit in units)
            Log.Info($"{unit}: {string.Join(", ", PerksDebugLocalData.GetPerks(unit)!)}");
    }

    [ConsoleCommand("Type id of a unit."), QuickLink("Gameplay/_Perks/Set 0")]
    public static void SetPerks0(int unitId) => PerksDebugLocalData.SetPerks(unitId, null);

    [ConsoleCommand("Type id of a unit, and a perk."), QuickLink("Gameplay/_Perks/Set 1")]
    public static void SetPerks1(int unitId, int perk) => PerksDebugLocalData.SetPerks(unitId, [perk]);

    [ConsoleCommand("Type id of a unit, and two perks."), QuickLink("Gameplay/_Perks/Set 2")]
    public static void SetPerks2(int unitId, int perk1, int perk2) => PerksDebugLocalData.SetPerks(unitId, [perk1, perk2]);

    [ConsoleCommand, QuickLink("Gameplay/_Perks/Reset")]
    public static void Reset() => PerksDebugLocalData.Reset();
}
