using Hollin;
using Hollin.Screens;

namespace Orrery.Console;

/// <summary>Shows a permanent mark on the screen once an exception has been logged.</summary>
public sealed class ErrorConsoleShow : ConsoleModule
{
    ErrorConsoleShowIndicator indicator = null!;

    protected override void OnStart()
    {
        var prop = new Sceneprop("ErrorConsoleShowIndicator");
        prop.SurviveSceneLoads();
        indicator = prop.Add<ErrorConsoleShowIndicator>();
        Log.MessageLogged += OnAddLogThreaded;
        Engine.current.Quitting += () => Log.MessageLogged -= OnAddLogThreaded;
    }

    void OnAddLogThreaded(LogType type, string message) => indicator.show |= type == LogType.Exception;
}
