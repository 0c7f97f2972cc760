namespace Orrery.App;

/// <summary>This player's settings on this device.</summary>
public static class App
{
    const string scope = "app";

    static (DataFolder of, Settings settings)? settingsCache;

    /// <summary>Setting another value saves it, but does not apply it.</summary>
    public static Settings settings
    {
        get
        {
            if (settingsCache?.of != Engine.current.data)
                settingsCache = (Engine.current.data, LoadSettings());
            return settingsCache.Value.settings;
        }
        set
        {
            if (value.Equals(settings))
                return;
            settingsCache = (Engine.current.data, value);
            SaveSettings(value);
        }
    }

    internal static Task OnGameLoad()
    {
        DeepLinkManager.instance.Initialize();
        settings.Apply();
        return Task.CompletedTask;
    }

    internal static Task OnGameUnload() => Task.CompletedTask;

    static Settings LoadSettings() =>
        LocalStorage<Settings>.TryGet(scope, versionGuard: false, HollinJsonSerializer.instance, out var stored) && stored.IsValid()
            ? stored
            : new Settings(Settings.CreateDefault());

    static void SaveSettings(Settings settings) => LocalStorage<Settings>.Store(scope, HollinJsonSerializer.instance, settings);
}
