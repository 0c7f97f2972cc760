namespace Orrery.Gameplay;

public static class MapUtils
{
    /// <summary>The map that a tester's matches are looked for on. Only developer builds may ask.</summary>
    public static int? GetCustomMapId() => CustomMapDebugLocalData.GetMapId();
}
