using System.Text.Json;

namespace Orrery.Gameplay;

/// <summary>Settings of testers on this machine. Each is stored as JSON in the preferences. If it can't be read, it is reset.</summary>
public abstract class DebugLocalData<TSelf>
    where TSelf : DebugLocalData<TSelf>, new()
{
    static readonly JsonSerializerOptions format = new() { IncludeFields = true };
    static TSelf? loaded;

    protected static TSelf data => loaded ??= Read();

    protected abstract string key { get; }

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
