namespace Orrery.Gameplay;

public static class MapUtils
{
    /// <summary>Returns the map that a tester wants for matches. Only for developer builds.</summary>
    public static int? GetCustomMapId() => CustomMapDebugLocalData.GetMapId();
}
