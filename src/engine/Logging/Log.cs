namespace Hollin;

/// <summary>The log of the whole program. Safe on any thread. Never write a secret or a token into it.</summary>
public static class Log
{
    /// <summary>Replaceable; a new handler usually hands lines on to the one it found here.</summary>
    public static ILogHandler handler { get; set; } = new ConsoleLogHandler();

    static readonly StackTraceMode[] traces = [StackTraceMode.None, StackTraceMode.None, StackTraceMode.None, StackTraceMode.None, StackTraceMode.Full];

    /// <summary>Handlers that write lines out obey it.</summary>
    public static StackTraceMode GetStackTraceMode(LogType type) => traces[(int)type];

    /// <inheritdoc cref="GetStackTraceMode"/>
    public static void SetStackTraceMode(LogType type, StackTraceMode mode) => traces[(int)type] = mode;

    /// <summary>Raised for every line after the handler, on the thread that logged.</summary>
    public static event Action<LogType, string>? MessageLogged;

    /// <summary>Raised for every exception, with <see cref="MessageLogged"/>.</summary>
    public static event Action<Exception>? ExceptionLogged;

    public static void Info(string message, object? context = null) => Write(LogType.Log, message, context);

    public static void Warning(string message, object? context = null) => Write(LogType.Warning, message, context);

    public static void Error(string message, object? context = null) => Write(LogType.Error, message, context);

    /// <summary>Logs an assertion when the condition does not hold; goes on in any case.</summary>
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

    // The message travels as an argument, since braces in it are not placeholders.
    static void Write(LogType type, string message, object? context)
    {
        handler.LogFormat(type, context, "{0}", message);
        MessageLogged?.Invoke(type, message);
    }
}
