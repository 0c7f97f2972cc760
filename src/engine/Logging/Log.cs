namespace Hollin;

/// <summary>The program's log. Can be used on any thread. Never log secrets or tokens.</summary>
public static class Log
{
    /// <summary>A new handler should usually pass lines to the previous one.</summary>
    public static ILogHandler handler { get; set; } = new ConsoleLogHandler();

    static readonly StackTraceMode[] traces = [StackTraceMode.None, StackTraceMode.None, StackTraceMode.None, StackTraceMode.None, StackTraceMode.Full];

    /// <summary>How much of the stack trace handlers should write for this type.</summary>
    public static StackTraceMode GetStackTraceMode(LogType type) => traces[(int)type];

    /// <inheritdoc cref="GetStackTraceMode"/>
    public static void SetStackTraceMode(LogType type, StackTraceMode mode) => traces[(int)type] = mode;

    /// <summary>Raised for every line after the handler was called, on the thread that logged it.</summary>
    public static event Action<LogType, string>? MessageLogged;

    /// <summary>Raised for every exception, in addition to <see cref="MessageLogged"/>.</summary>
    public static event Action<Exception>? ExceptionLogged;

    public static void Info(string message, object? context = null) => Write(LogType.Log, message, context);

    public static void Warning(string message, object? context = null) => Write(LogType.Warning, message, context);

    public static void Error(string message, object? context = null) => Write(LogType.Error, message, context);

    /// <summary>Logs an assertion if the condition is false. Never throws.</summary>
    public static void Assert(bool condition, string message, object? context = null)
    {
        if (!condition)
            Write(LogType.Assert, message, context);
    }

    public static void Exception(Exception exception, object? context = null)
    {
        handler.LogException(exception, context);
        MessageLogged?.Invoke(LogType.Exception, exception.ToString());
        ExceptionLogged?.Invoke(exception);
    }

    // Passed as an argument, because braces in the message aren't placeholders.
    static void Write(LogType type, string message, object? context)
    {
        handler.LogFormat(type, context, "{0}", message);
        MessageLogged?.Invoke(type, message);
    }
}
