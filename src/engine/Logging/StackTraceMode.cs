namespace Hollin;

/// <summary>How much of the stack trace is written below a log line.</summary>
public enum StackTraceMode
{
    None,
    ScriptOnly,
    Full,
}
