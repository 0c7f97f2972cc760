using Grpc.Core;

namespace Orrery;

/// <summary>Explains to the player why a battle could not be loaded. The technical cause is in the log.</summary>
static class BattleTrouble
{
    const int diskFullOnUnix = 28,
        diskFullOnWindows = unchecked((int)0x80070070);

    public static string Explain(Exception error)
    {
        var cause = error.GetBaseException();
        return cause switch
        {
            // The innermost message says what the player can do: it names the file, the line and the remedy.
            AssetException or BattleLoadException => cause == error ? error.Message : $"{cause.Message} {error.Message}",
            OutOfMemoryException => Text("Memory"),
            IOException { HResult: diskFullOnUnix or diskFullOnWindows } => Text("Disk"),
            RpcException or HttpRequestException => Text("Server"),
            _ => Text("Unknown"),
        };
    }

    static string Text(string key) => new TextRef($"Battle.Failed.{key}").ToString();
}
