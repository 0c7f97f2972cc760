using Microsoft.Data.Sqlite;

namespace Backend.Hosting;

/// <summary>Passes the web server's log lines on to the one who started the backend.</summary>
internal sealed class CallbackLogger(string category, Action<LogLevel, string> write) : ILogger
{
    const int DiskFull = 28;

    readonly bool isOwn = category.StartsWith("Backend.", StringComparison.Ordinal);

    public IDisposable? BeginScope<TState>(TState state)
        where TState : notnull => null;

    /// <summary>What the web server does all day interests nobody.</summary>
    public bool IsEnabled(LogLevel level) => level >= (isOwn ? LogLevel.Information : LogLevel.Warning);

    public void Log<TState>(LogLevel level, EventId eventId, TState state, Exception? fault, Func<TState, Exception?, string> formatter)
    {
        // A broken connection or message is its sender's trouble. He has been told, and can't fill the log with it.
        if (!IsEnabled(level) || fault is InvalidDataException or OperationCanceledException or (IOException and not { HResult: DiskFull }))
            return;
        string text = formatter(state, fault);
        if (!isOwn)
            text = $"{category[(category.LastIndexOf('.') + 1)..]}: {text}";

        // What the machine lacks is told by the message alone; the way through the code helps nobody.
        write(
            level,
            fault is null ? text
                : fault is IOException or SqliteException ? $"{text} {fault.Message}"
                : $"{text}\n{fault}"
        );
    }

    internal sealed class Provider(Action<LogLevel, string> write) : ILoggerProvider
    {
        public ILogger CreateLogger(string category) => new CallbackLogger(category, write);

        public void Dispose() { }
    }
}
