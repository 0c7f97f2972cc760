namespace Orrery.Gameplay;

public sealed class CustomMapDebugLocalData : DebugLocalData<CustomMapDebugLocalData>
{
    public int? mapId;

    protected override string key => "Dev.CustomMapLocalOverride";

    public static int? GetMapId() => data.mapId;
}
