using Hollin;
using Hollin.Screens;
using Loam.Analytics;
using Orrery.App;

namespace Orrery.UI;

/// <summary>The first screen. Covers the game until it is ready.</summary>
public sealed partial class LoaderScreen : Screen, IEachFrame
{
    const string firstShowKey = "LoaderScreenShowEvent";

    // Longer frames are busy with loading, and don't wait for a server.
    const float maxFrameSeconds = 0.5f;

    float waited;

    /// <summary>The bar never goes back.</summary>
    /// <param name="value">From 0 to 1.</param>
    public void SetProgress(float value)
    {
        progress.Show();
        progress.Value = math.max(progress.Value, value);
        way.Progress = progress.Value;
    }

    public void OnFrame(float seconds)
    {
        way.OnLoaderFrame(seconds);
        waited = IsWaitingForServer ? waited + math.min(seconds, maxFrameSeconds) : 0f;
        slowNote.IsShown = waited > WaitingView.timeoutSeconds;
    }

    // Each call to a silent server takes up to half a minute to fail.
    bool IsWaitingForServer =>
        ScreenStack.current.Focused == this
        && ScreenStack.current.Find<RootScreen>() != null
        && !Bootloader.isLoaded
        && (Session.current.status != Session.Status.LoggedIn || !CallsThrottle.UntilAnswered().IsCompleted);

    protected override void OnShowBegin()
    {
        var preferences = Engine.current.preferences;
        if (preferences.Has(firstShowKey))
            return;
        Analytics.AddEvent("loader_screen_first_show");
        preferences.Set(firstShowKey, 1);
    }
}
