namespace Orrery.Gameplay;

/// <summary>Provides the workshop with the effects that triggers can show.</summary>
public interface IGetEffectInfoFeature
{
    EffectInfo[] GetList();

    /// <summary>Returns an empty value if the list has no such index.</summary>
    EffectInfo GetInfo(int id);
}

public struct EffectInfo
{
    /// <summary>The name that the workshop displays.</summary>
    public string name;
    public AssetRef<Tessform> effectViewResource;

    [NotAuthored]
    public ViewId viewId;
}

public static class EffectExt
{
    /// <summary>Set while the workshop is open.</summary>
    public static IGetEffectInfoFeature? getEffectInfoFeature;

    public static string GetEffectName(MapData mapData, int effectId) =>
        getEffectInfoFeature?.GetInfo(effectId).name is { Length: > 0 } name ? name : "NO EFFECT";
}

public static class TriggerExt
{
    public static string GetName(MapData mapData, ulong triggerId) => mapData.triggers.Find(trigger => trigger.id == triggerId)?.name ?? "NO TRIGGER";
}

public static class MapExt
{
    /// <summary>The maps feature of the current battle or workshop.</summary>
    public static MapsFeature? maps;

    public static MapData[] allMaps => maps?.GetMaps() ?? [];

    public static string GetName(int mapId) => Array.Find(allMaps, map => map.id == mapId)?.name ?? "NO MAP";
}
