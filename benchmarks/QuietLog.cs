namespace Hollin.Benchmarks;

/// <summary>Keeps what the game tells of itself out of the tables; what goes wrong still shows.</summary>
sealed class QuietLog(ILogHandler next) : ILogHandler
{
    public void LogFormat(LogType type, object? context, string format, params object?[] args)
    {
        if (type != LogType.Log)
            next.LogFormat(type, context, format, args);
    }

    public void LogException(Exception exception, object? context) => next.LogException(exception, context);
}
