using System.Text.Json;

namespace Hollin;

/// <summary>Small stored values by key. They are written by <see cref="Save"/> and when the engine ends. Main thread only.</summary>
public sealed class Preferences
{
    const string file = "preferences.json";

    static readonly JsonSerializerOptions indented = new() { WriteIndented = true };

    readonly DataFolder data;
    Dictionary<string, JsonElement>? loaded;
    Task lastWrite = Task.CompletedTask;
    volatile bool isChanged;

    internal Preferences(DataFolder data) => this.data = data;

    Dictionary<string, JsonElement> values => loaded ??= Load();

    public bool Has(string key) => values.ContainsKey(key);

    /// <summary>Returns the default if the key is missing or its value is a string.</summary>
    public int GetInt(string key, int fallback = 0) =>
        values.TryGetValue(key, out var v) && v.ValueKind == JsonValueKind.Number && v.TryGetInt32(out int number) ? number : fallback;

    /// <summary>Returns the default if the key is missing or its value is a number.</summary>
    public string GetString(string key, string fallback = "") =>
        values.TryGetValue(key, out var v) && v.ValueKind == JsonValueKind.String ? v.GetString()! : fallback;

    public void Set(string key, int value) => Change(key, JsonSerializer.SerializeToElement(value));

    public void Set(string key, string value) => Change(key, JsonSerializer.SerializeToElement(value));

    public void Delete(string key) => isChanged |= values.Remove(key);

    public void DeleteAll()
    {
        isChanged |= values.Count > 0;
        values.Clear();
    }

    /// <summary>Writes the values on another thread. Completes when they are on the disk, with false if this failed, which is reported.</summary>
    public Task<bool> Save()
    {
        if (!isChanged)
            return lastWrite as Task<bool> ?? Task.FromResult(true);
        isChanged = false;
        byte[] bytes = JsonSerializer.SerializeToUtf8Bytes(new SortedDictionary<string, JsonElement>(values, StringComparer.Ordinal), indented);
        // One after the other, so that an older state never replaces a newer one.
        var write = lastWrite.ContinueWith(_ => Write(bytes), CancellationToken.None, TaskContinuationOptions.None, TaskScheduler.Default);
        lastWrite = write;
        return write;
    }

    /// <summary>Saves changes and waits until they are on the disk.</summary>
    internal void Finish() => Save().Wait();

    bool Write(byte[] bytes)
    {
        bool isSafe = data.Write(file, bytes);
        // The next save tries again.
        if (!isSafe)
            isChanged = true;
        return isSafe;
    }

    void Change(string key, JsonElement value)
    {
        values[key] = value;
        isChanged = true;
    }

    Dictionary<string, JsonElement> Load()
    {
        if (data.Read(file) is { } bytes)
        {
            try
            {
                return JsonSerializer.Deserialize<Dictionary<string, JsonElement>>(bytes) ?? [];
            }
            catch (JsonException e)
            {
                data.SetAside(file, e.Message);
            }
        }
        return [];
    }
}
