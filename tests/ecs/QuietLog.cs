using Hollin;

namespace Loam.ECS.Tests;

/// <summary>Keeps warnings that a test causes by the thousand off the screen.</summary>
sealed class QuietLog : ILogHandler, IDisposable
{
    readonly ILogHandler previous = Log.handler;

    public QuietLog() => Log.handler = this;

    public void Dispose() => Log.handler = previous;

    public void LogFormat(LogType type, object? context, string format, params object?[] args)
    {
        if (type is LogType.Error or LogType.Exception)
            previous.LogFormat(type, context, format, args);
    }

    public void LogException(Exception exception, object? context) => previous.LogException(exception, context);
}
