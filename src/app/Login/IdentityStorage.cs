using System.Diagnostics.CodeAnalysis;
using System.Text.Json;
using Orrery.App;

namespace Orrery;

/// <summary>
/// Logins that outlive the program, apart for each environment and each server. Whoever reads them can play as their owner, so they lie
/// encrypted in the preferences.
/// </summary>
public static class IdentityStorage
{
    const string guest = "guest";
    const char separator = ' ';

    public static bool GetGuestToken([NotNullWhen(true)] out string? token) => Load().inUse.TryGetValue(KeyHere(guest), out token);

    public static void SetGuestToken(string? token) => Set(guest, token);

    public static void RemoveGuestToken() => Remove(guest);

    public static bool GetServiceToken(AuthServiceAccountType serviceType, [NotNullWhen(true)] out string? token) =>
        Load().inUse.TryGetValue(KeyHere(serviceType.ToString()), out token);

    public static void SetServiceToken(AuthServiceAccountType serviceType, string? token) => Set(serviceType.ToString(), token);

    public static void RemoveServiceToken(AuthServiceAccountType serviceType) => Remove(serviceType.ToString());

    /// <summary>Forgets this server's logins, in all environments. Those of others are none of its business.</summary>
    public static void Clear()
    {
        var store = Load();
        foreach (var logins in new[] { store.stage, store.production })
        foreach (string key in logins.Keys.Where(static key => key == KeyHere(key.Split(separator)[0])).ToArray())
            logins.Remove(key);
        Save(store);
    }

    // Without a server's name it is the program's own one.
    static string KeyHere(string key) => NetworkSettings.foreignServer.Length == 0 ? key : $"{key}{separator}{NetworkSettings.foreignServer}";

    static void Set(string key, string? token)
    {
        if (string.IsNullOrEmpty(token))
            return;
        var store = Load();
        store.inUse[KeyHere(key)] = token;
        Save(store);
    }

    static void Remove(string key)
    {
        var store = Load();
        if (store.inUse.Remove(KeyHere(key)))
            Save(store);
    }

    static void Save(Store store)
    {
        if (store.stage.Count + store.production.Count == 0)
            Engine.current.preferences.Delete(Constants.PREF_NETWORK_IDENTITY_STORAGE);
        else
            Engine.current.preferences.Set(Constants.PREF_NETWORK_IDENTITY_STORAGE, Vault.Encrypt(JsonSerializer.SerializeToUtf8Bytes(store)));
        Engine.current.preferences.Save().Forget();
    }

    static Store Load()
    {
        string text = Engine.current.preferences.GetString(Constants.PREF_NETWORK_IDENTITY_STORAGE);
        if (text.Length == 0)
            return new Store();
        try
        {
            // As an earlier version wrote it: it shall not lie there like that.
            if (text[0] == '{')
            {
                var plain = JsonSerializer.Deserialize<Store>(text)!;
                Save(plain);
                return plain;
            }
            if (Vault.Decrypt(text) is { } bytes)
                return JsonSerializer.Deserialize<Store>(bytes)!;
        }
        catch (JsonException)
        {
            // Without the cause, which may quote a token.
            Log.Warning("The stored logins can't be read. Log in again.");
        }
        var empty = new Store();
        Save(empty);
        return empty;
    }

    sealed class Store
    {
        public Dictionary<string, string> stage { get; init; } = [];
        public Dictionary<string, string> production { get; init; } = [];

        internal Dictionary<string, string> inUse =>
            string.Equals(NetworkSettings.config.serverConfig.environmentProduction, "stage", StringComparison.OrdinalIgnoreCase) ? stage : production;
    }
}
