using Hollin;

namespace Loam.ECS;

/// <summary>One bit for each <see cref="LogType"/>.</summary>
[Flags]
public enum LogTypeFlags
{
    Error = 1 << LogType.Error,
    Assert = 1 << LogType.Assert,
    Warning = 1 << LogType.Warning,
    Log = 1 << LogType.Log,
    Exception = 1 << LogType.Exception,
}

/// <summary>Until it is disposed, log lines of these types have no stack trace.</summary>
public readonly struct NoStackTrace : IDisposable
{
    readonly StackTraceMode logType,
        assertType,
        errorType,
        exceptionType,
        warningType;

    public NoStackTrace(LogTypeFlags logTypesFlags)
    {
        logType = Log.GetStackTraceMode(LogType.Log);
        assertType = Log.GetStackTraceMode(LogType.Assert);
        errorType = Log.GetStackTraceMode(LogType.Error);
        exceptionType = Log.GetStackTraceMode(LogType.Exception);
        warningType = Log.GetStackTraceMode(LogType.Warning);
        foreach (var type in (ReadOnlySpan<LogType>)[LogType.Log, LogType.Assert, LogType.Error, LogType.Exception, LogType.Warning])
            if (((int)logTypesFlags & (1 << (int)type)) != 0)
                Log.SetStackTraceMode(type, StackTraceMode.None);
    }

    public static NoStackTrace All => new(LogTypeFlags.Error | LogTypeFlags.Assert | LogTypeFlags.Warning | LogTypeFlags.Log | LogTypeFlags.Exception);

    public void Dispose()
    {
        Log.SetStackTraceMode(LogType.Log, logType);
        Log.SetStackTraceMode(LogType.Assert, assertType);
        Log.SetStackTraceMode(LogType.Error, errorType);
        Log.SetStackTraceMode(LogType.Exception, exceptionType);
        Log.SetStackTraceMode(LogType.Warning, warningType);
    }
}
