namespace Orrery.Gameplay;

public sealed class SkinsDebugLocalData : DebugLocalData<SkinsDebugLocalData>
{
    /// <summary>Skins by unit type without its rarity.</summary>
    public Dictionary<int, int> skins = [];

    protected override string key => "Dev.SkinsLocalOverrides";

    public static void SetSkin(int unitId, int skinId)
    {
        data.skins[unitId % 1000] = skinId;
        Save();
    }

    public static Dictionary<int, int> GetSkins() => data.skins;

    public static void Reset()
    {
        data.skins.Clear();
        Save();
    }
}
