namespace Hollin;

public enum LogType
{
    Error,
    Assert,
    Warning,
    Log,
    Exception,
}
