using Hollin;

namespace Loam.ECS;

/// <summary>A bit for each <see cref="LogType"/>.</summary>
[Flags]
public enum LogTypeFlags
{
    Error = 1 << LogType.Error,
    Assert = 1 << LogType.Assert,
    Warning = 1 << LogType.Warning,
    Log = 1 << LogType.Log,
    Exception = 1 << LogType.Exception,
}

/// <summary>Until it is disposed, log lines of the chosen kinds come without the code that has written them.</summary>
public readonly struct NoStackTrace : IDisposable
{
    static readonly LogType[] types = Enum.GetValues<LogType>();

    readonly StackTraceMode[] before;

    public NoStackTrace(LogTypeFlags kinds)
    {
        before = Array.ConvertAll(types, Log.GetStackTraceMode);
        foreach (var type in types)
            if (kinds.HasFlag((LogTypeFlags)(1 << (int)type)))
                Log.SetStackTraceMode(type, StackTraceMode.None);
    }

    public static NoStackTrace All => new((LogTypeFlags)~0);

    public void Dispose()
    {
        foreach (var type in types)
            Log.SetStackTraceMode(type, before[(int)type]);
    }
}
