using Hollin;
using Hollin.Screens;
using Orrery.Gameplay;

namespace Orrery.Console;

/// <summary>Sets units' skins instead of those of their cards, for battles that are created on this machine.</summary>
public sealed class UnitSkinsFeatureConsole : ConsoleModule
{
    public override string Alias => "skins";
    public override string Help => "Skins of units in local battles";

    [ConsoleCommand, QuickLink("Gameplay/_Skins/Print")]
    public static void PrintSkins()
    {
        var chosen = SkinsDebugLocalData.GetSkins();
        Log.Info(chosen.Count == 0 ? "There is no override skins" : "Have override skins:");
        foreach (var (unit, skin) in chosen)
            Log.Info($"{unit}: {skin}");
    }

    [ConsoleCommand("Type id of a unit, and a skin; 0 for the unit's own look."), QuickLink("Gameplay/_Skins/Set")]
    public static void SetSkin(int unitId, int skinId) => SkinsDebugLocalData.SetSkin(unitId, skinId);

    [ConsoleCommand, QuickLink("Gameplay/_Skins/Reset")]
    public static void Reset() => SkinsDebugLocalData.Reset();
}
