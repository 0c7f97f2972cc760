using System.Text.Json;

namespace Orrery.Meta;

/// <summary>Stores objects as JSON in the preferences.</summary>
static class StoredJson
{
    /// <summary>Null if nothing is stored. Deletes damaged values.</summary>
    public static T? Read<T>(string key)
        where T : class
    {
        var preferences = Engine.current.preferences;
        if (preferences.GetString(key) is not { Length: > 0 } text)
            return null;
        try
        {
            return JsonSerializer.Deserialize<T>(text);
        }
        catch (JsonException e)
        {
            Log.Warning($"The stored \"{key}\" was damaged and is reset: {e.Message}");
            preferences.Delete(key);
            preferences.Save();
            return null;
        }
    }

    public static void Write<T>(string key, T value)
    {
        Engine.current.preferences.Set(key, JsonSerializer.Serialize(value));
        Engine.current.preferences.Save();
    }
}
