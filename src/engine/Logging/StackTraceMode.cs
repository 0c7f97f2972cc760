namespace Hollin;

/// <summary>What of the calling code a log line shows below its text.</summary>
public enum StackTraceMode
{
    None,
    ScriptOnly,
    Full,
}
