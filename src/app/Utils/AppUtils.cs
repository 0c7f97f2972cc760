using Hollin.Screens;
using Loam.ECS;

namespace Orrery.App;

public static class AppUtils
{
    const string emptyScene = "Empty",
        mainScene = "Main";

    /// <summary>From the request until the new start has begun.</summary>
    public static bool GameReloadingInProgress { get; private set; }

    /// <summary>
    /// Takes everything down in the next frame and starts the game anew, as after a change of the account. Whoever waits for
    /// a screen or a scene object then waits in vain. Main thread only.
    /// </summary>
    public static void ReloadGame()
    {
        if (GameReloadingInProgress)
            return;
        GameReloadingInProgress = true;
        Reload().Forget();
    }

    /// <summary>Empties what the whole process shares.</summary>
    public static void CleanupAll()
    {
        GlobalEvent.ResetCache();
        FeaturesLocator.Cleanup();
        Engine.current.assets.FreeUnused();
        Pools.current.Clear();
        WeakRef.List();
    }

    static async Task Reload()
    {
        var engine = Engine.current;
        try
        {
            await engine.frame.NextFrame();
            Try(static () => ScreenStack.current.HideAll(immediately: true));
            await Try(engine.scenes.LoadSingle(emptyScene));
            Try(CleanupAll);
            Try(engine.scenes.DestroyAll);
            engine.preferences.Set(Constants.PREF_BOOTLOADABLES_RELOAD_REQUIRED, 1);
            engine.preferences.Save().Forget();
            await engine.scenes.LoadSingle(mainScene);
        }
        finally
        {
            GameReloadingInProgress = false;
        }
    }

    // Whatever cannot be taken down, the player must get to the new start.
    static void Try(Action step)
    {
        try
        {
            step();
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    static async Task Try(Task step)
    {
        try
        {
            await step;
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            Log.Exception(e);
        }
    }
}
