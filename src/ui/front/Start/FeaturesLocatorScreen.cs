using Hollin;
using Hollin.Screens;
using Orrery.App;

namespace Orrery.UI;

/// <summary>Invisible. While it is open, <see cref="FeaturesLocator"/> provides the settings of battles.</summary>
public sealed class FeaturesLocatorScreen : Screen
{
    public FeaturesLocatorScreen()
    {
        Level = ScreenLevel.Overlay;
        TakesFocus = false;
        LetsPointerThrough = true;
        Transition = null;
    }

    protected override async Task OnLoad(CancellationToken ended) =>
        FeaturesLocator.LoadFeatures((await Engine.current.assets.LoadAsync<BattleSettings>(BattleFeatures.settingsPath, this)).features);

    protected override void OnDeInit() => FeaturesLocator.UnloadFeatures();
}
