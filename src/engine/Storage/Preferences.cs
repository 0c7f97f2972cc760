using System.Text.Json;

namespace Hollin;

/// <summary>
/// Small values that outlive the program, by key. They are written by <see cref="Save"/> and at the engine's end. Main
/// thread only.
/// </summary>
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

    /// <summary>The default when the key is missing or holds a text.</summary>
    public int GetInt(string key, int orElse = 0) =>
        values.TryGetValue(key, out var v) && v.ValueKind == JsonValueKind.Number && v.TryGetInt32(out int number) ? number : orElse;

    /// <summary>The default when the key is missing or holds a number.</summary>
    public string GetString(string key, string orElse = "") =>
        values.TryGetValue(key, out var v) && v.ValueKind == JsonValueKind.String ? v.GetString()! : orElse;

    public void Set(string key, int value) => Change(key, JsonSerializer.SerializeToElement(value));

    public void Set(string key, string value) => Change(key, JsonSerializer.SerializeToElement(value));

    public void Delete(string key) => isChanged |= values.Remove(key);

    public void DeleteAll()
    {
        isChanged |= values.Count > 0;
        values.Clear();
    }

    /// <summary>Writes them on a worker. Ends when they are safe on the disk, or with false when that failed, which is reported.</summary>
    public Task<bool> Save()
    {
        if (!isChanged)
            return lastWrite as Task<bool> ?? Task.FromResult(true);
        isChanged = false;
        byte[] bytes = JsonSerializer.SerializeToUtf8Bytes(new SortedDictionary<string, JsonElement>(values, StringComparer.Ordinal), indented);
        // One after another, so that an older state never replaces a newer one.
        var write = lastWrite.ContinueWith(_ => Write(bytes), CancellationToken.None, TaskContinuationOptions.None, TaskScheduler.Default);
        lastWrite = write;
        return write;
    }

    /// <summary>Saves what has changed and waits for the disk.</summary>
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
