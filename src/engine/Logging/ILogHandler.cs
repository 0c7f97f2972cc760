namespace Hollin;

/// <summary>Receives log lines. A handler can pass them to the one that it replaces. Called on any thread.</summary>
public interface ILogHandler
{
    /// <param name="context">The object that the line is about, or null.</param>
    /// <param name="format">With placeholders as in <see cref="string.Format(string, object?[])"/>.</param>
    void LogFormat(LogType type, object? context, string format, params object?[] args);

    void LogException(Exception exception, object? context);
}
