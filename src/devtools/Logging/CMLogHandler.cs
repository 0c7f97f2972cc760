using System.Globalization;
using Hollin;

namespace Orrery;

/// <summary>
/// Puts the time of day before every log line and, in a battle, the tick: <c>[14:03:27.518] [Tick: 1520] text</c>.
/// Lines go on to the handler that was there before.
/// </summary>
public sealed class CMLogHandler : ILogHandler
{
    readonly ILogHandler previous = Log.handler;

    /// <summary>
    /// The tick of the running battle, or nothing outside one and behind the main menu. Lines come from any thread, so the
    /// battle publishes a number here and never its world.
    /// </summary>
    public static Func<long?> battleTick { get; set; } = static () => null;

    /// <summary>Once, before anything is logged.</summary>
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

    static string GetTickString() => battleTick() is { } tick ? string.Create(CultureInfo.InvariantCulture, $" [Tick: {tick}]") : "";
}
