namespace Orrery.Gameplay;

/// <summary>The effects that triggers can show, for the workshop.</summary>
public interface IGetEffectInfoFeature
{
    EffectInfo[] GetList();

    /// <summary>Empty for a number that the list doesn't have.</summary>
    EffectInfo GetInfo(int id);
}

public struct EffectInfo
{
    /// <summary>As the workshop lists it.</summary>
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
    /// <summary>Those of a battle or the workshop, while it stands.</summary>
    public static MapsFeature? maps;

    public static MapData[] allMaps => maps?.GetMaps() ?? [];

    public static string GetName(int mapId) => Array.Find(allMaps, map => map.id == mapId)?.name ?? "NO MAP";
}
