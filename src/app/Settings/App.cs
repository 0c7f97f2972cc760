using Orbek;

namespace Orrery.App;

/// <summary>This player's settings on this device.</summary>
public static class App
{
    const string scope = "app";

    static Settings? settingsCache;

    /// <summary>There from the first step of the start on. Setting another value saves it, but does not apply it.</summary>
    public static Settings settings
    {
        get => settingsCache ?? throw new InvalidOperationException("The settings have not been loaded yet.");
        set
        {
            if (value.Equals(settings))
                return;
            settingsCache = value;
            SaveSettings(value);
        }
    }

    internal static Task OnGameLoad()
    {
        DeepLinkManager.instance.Initialize();
        settingsCache = LoadSettings();
        settings.Apply();
        return Task.CompletedTask;
    }

    internal static Task OnGameUnload() => Task.CompletedTask;

    static Settings LoadSettings()
        => LocalStorage<Settings>.TryGet(scope, versionGuard: false, HollinJsonSerializer.instance, out var stored) && stored.IsValid() ? stored : new Settings(Settings.CreateDefault());

    static void SaveSettings(Settings settings) => LocalStorage<Settings>.Store(scope, HollinJsonSerializer.instance, settings);
}
