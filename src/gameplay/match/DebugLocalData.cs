using System.Text.Json;

namespace Orrery.Gameplay.Common.Utils;

/// <summary>Choices that testers make on this machine. Each lies as JSON in the preferences; an unreadable one is dropped.</summary>
public abstract class DebugLocalData<TSelf> where TSelf : DebugLocalData<TSelf>, new()
{
    static readonly JsonSerializerOptions format = new() { IncludeFields = true };
    static TSelf? loaded;

    protected static TSelf data => loaded ??= Read();

    protected abstract string key { get; }

    /// <summary>Forgets what was read, so that the next access reads the preferences again.</summary>
    internal static void Forget() => loaded = null;

    protected static void Save()
    {
        var preferences = Engine.current.preferences;
        preferences.Set(data.key, JsonSerializer.Serialize(data, format));
        _ = preferences.Save();
    }

    static TSelf Read()
    {
        var empty = new TSelf();
        var preferences = Engine.current.preferences;
        string text = preferences.GetString(empty.key, "");
        if (text.Length == 0)
            return empty;
        try
        {
            return JsonSerializer.Deserialize<TSelf>(text, format) ?? empty;
        }
        catch (JsonException)
        {
            preferences.Delete(empty.key);
            _ = preferences.Save();
            return empty;
        }
    }
}

public sealed class ElixirsDebugLocalData : DebugLocalData<ElixirsDebugLocalData>
{
    /// <summary>From player index to elixir id.</summary>
    public Dictionary<int, int> elixirs = [];

    protected override string key => "Dev.ElixirsLocalOverrides";

    /// <param name="idElixir">Below 1 to take the choice back.</param>
    public static void SetElixirs(int playerIndex, int idElixir)
    {
        if (idElixir < 1)
            data.elixirs.Remove(playerIndex);
        else
            data.elixirs[playerIndex] = idElixir;
        Save();
    }

    public static Dictionary<int, int> GetElixirs() => data.elixirs;

    public static void Reset()
    {
        data.elixirs.Clear();
        Save();
    }
}

public sealed class PerksDebugLocalData : DebugLocalData<PerksDebugLocalData>
{
    /// <summary>From unit type id to perks.</summary>
    public Dictionary<int, HashSet<int>> perks = [];

    protected override string key => "Dev.PerksLocalOverrides";

    public static void SetPerks(int unitId, IReadOnlyCollection<int>? indices)
    {
        if (indices is not { Count: > 0 })
            data.perks.Remove(unitId);
        else
            data.perks[unitId] = [.. indices];
        Save();
    }

    public static HashSet<int>? GetPerks(int unitId) => data.perks.GetValueOrDefault(unitId);

    public static HashSet<int> GetUnitIds() => [.. data.perks.Keys];

    public static void Reset()
    {
        data.perks.Clear();
        Save();
    }
}

public sealed class SkinsDebugLocalData : DebugLocalData<SkinsDebugLocalData>
{
    /// <summary>From the kind of a unit, without its rarity, to a skin.</summary>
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

public sealed class CustomMapDebugLocalData : DebugLocalData<CustomMapDebugLocalData>
{
    public int? mapId;

    protected override string key => "Dev.CustomMapLocalOverride";

    public static int? GetMapId() => data.mapId;
}

public static class MapUtils
{
    /// <summary>The map that matchmaking shall look for; only developer builds heed it.</summary>
    public static int? GetCustomMapId()
#if DEBUG
        => CustomMapDebugLocalData.GetMapId();
#else
        => null;
#endif
}

public static class ElixirUtils
{
    public static int BuildBattleElixir(int playerIndex, int currentElixirId) => currentElixirId;
}

public static class SkinUtils
{
    /// <summary>No build replaces skins.</summary>
    public static bool TryGetDevUnitSkin(int unitId, out int unitSkin)
    {
        unitSkin = 0;
        return false;
    }
}

public static class PerksUtils
{
    /// <summary>The same unit, whatever its rarity.</summary>
    public static bool IsUnitTypeFits(UnitType type1, UnitType type2) => type1.id % 1000 == type2.id % 1000;
}
