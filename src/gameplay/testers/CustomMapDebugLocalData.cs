namespace Orrery.Gameplay;

/// <summary>The map that a tester wants for matches.</summary>
public sealed class CustomMapDebugLocalData : DebugLocalData<CustomMapDebugLocalData>
{
    public int? mapId;

    protected override string key => "Dev.CustomMapLocalOverride";

    public static int? GetMapId() => data.mapId;

    /// <param name="mapId">Null for any map.</param>
    public static void SetMapId(int? mapId)
    {
        data.mapId = mapId;
        Save();
    }
}
