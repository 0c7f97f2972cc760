namespace Orrery.Gameplay;

/// <summary>The map on which testers want their matches.</summary>
public sealed class CustomMapDebugLocalData : DebugLocalData<CustomMapDebugLocalData>
{
    public int? mapId;

    protected override string key => "Dev.CustomMapLocalOverride";

    public static int? GetMapId() => data.mapId;

    /// <param name="mapId">Null for any.</param>
    public static void SetMapId(int? mapId)
    {
        data.mapId = mapId;
        Save();
    }
}
