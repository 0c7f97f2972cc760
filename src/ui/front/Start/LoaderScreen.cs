using Hollin;
using Hollin.Screens;
using Loam.Analytics;

namespace Orrery.UI;

/// <summary>The first screen. Covers the game until it is ready.</summary>
public sealed partial class LoaderScreen : Screen, IEachFrame
{
    const string firstShowKey = "LoaderScreenShowEvent";

    /// <summary>The bar never goes back.</summary>
    /// <param name="value">From 0 to 1.</param>
    public void SetProgress(float value)
    {
        progress.Show();
        progress.Value = math.max(progress.Value, value);
        way.Progress = progress.Value;
    }

    public void OnFrame(float seconds) => way.OnLoaderFrame(seconds);

    protected override void OnShowBegin()
    {
        var preferences = Engine.current.preferences;
        if (preferences.Has(firstShowKey))
            return;
        Analytics.AddEvent("loader_screen_first_show");
        preferences.Set(firstShowKey, 1);
    }
}
