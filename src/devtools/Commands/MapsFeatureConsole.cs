using Hollin.Screens;
using Loam.ECS;
using Orrery.App;
using Orrery.Gameplay;

namespace Orrery.Console;

/// <summary>Sets the map for all matches that are searched on this machine.</summary>
public sealed class MapsFeatureConsole : ConsoleModule
{
    // A battle that was opened as a scene has skipped the start-up step that loads the maps.
    static MapsFeature maps => Worlds.currentWorld?.GetFeature<MapsFeature>() ?? FeaturesLocator.Get<MapsFeature>();

    public override string Alias => "maps";
    public override string Help => "The map of the next matches";

    [ConsoleCommand, QuickLink("Gameplay/_Maps/Print")]
    public static string PrintMap() =>
        string.Join(
            '\n',
            maps.GetMapIds()
                .Where(maps.IsForMatches)
                .Select(static id => $"{id}: {maps.GetMapDataById(id)!.name}{(id == MapUtils.GetCustomMapId() ? ", chosen" : "")}")
        );

    [ConsoleCommand("A map's number, as Print lists it."), QuickLink("Gameplay/_Maps/Set")]
    public static string SetMap(int mapId)
    {
        if (mapId == -1 || !maps.IsForMatches(mapId))
            return $"There are no matches on a map {mapId}.";
        CustomMapDebugLocalData.SetMapId(mapId);
        return $"Matches are looked for on {maps.GetMapDataById(mapId)!.name}.";
    }

    [ConsoleCommand, QuickLink("Gameplay/_Maps/Reset")]
    public static void Reset() => CustomMapDebugLocalData.SetMapId(null);
}
