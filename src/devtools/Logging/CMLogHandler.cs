using System.Globalization;
using Hollin;
using Loam.ECS;
using Orrery.Gameplay;

namespace Orrery.Console;

/// <summary>
/// Adds the time of day to every log line and, in a battle, the tick: <c>[14:03:27.518] [Tick: 1520] text</c>. Passes the line to the previous handler.
/// </summary>
public sealed class CMLogHandler : ILogHandler
{
    readonly ILogHandler previous = Log.handler;

    MapsFeature? maps;

    /// <summary>Call it once, before anything is logged.</summary>
    public static void CreateLogger() => Log.handler = new CMLogHandler();

    public void LogFormat(LogType type, object? context, string format, params object?[] args)
    {
        string time = DateTime.Now.ToString("HH:mm:ss.fff", CultureInfo.InvariantCulture);
        previous.LogFormat(type, context, $"[{time}]{GetTickString()} {format}", args);
    }

    public void LogException(Exception exception, object? context)
    {
        LogFormat(LogType.Warning, context, "{0}", "Exception was thrown. See details below");
        previous.LogException(exception, context);
    }

    /// <summary>Empty outside a battle, and for the battle behind the main menu.</summary>
    string GetTickString()
    {
        if (Worlds.currentWorld is not { currentState: { } state } world || Battle.current is not { } battle)
            return "";
        // Any thread can log, but only the main one may search for the world. The others use its last result.
        if (!Engine.isRunning || Engine.current.frame.isMainThread)
            maps = world.GetFeature<MapsFeature>();
        if (maps == null || battle.parameters.customMap == maps.MainMenuMapName)
            return "";
        return string.Create(CultureInfo.InvariantCulture, $" [Tick: {state.tick.v}]");
    }
}
