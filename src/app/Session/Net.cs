using Cindermoor.Interop.EntryPoint;
using Google.Protobuf.WellKnownTypes;

namespace Orrery;

/// <summary>This client's connection with the backend. Main thread only.</summary>
public static class Net
{
    const string developerIdFile = "user_id.txt";

    /// <summary>The request of every call without arguments.</summary>
    public static readonly Empty Empty = new();

    /// <summary>Stands for the player who logs in as a guest, so it is a secret: never log or show it.</summary>
    public static string uniqueUserId { get; set; } = "";

    public static string clientVersion { get; private set; } = "";
    public static string clientPlatform { get; private set; } = "";

    /// <summary>Before each start of the game's services.</summary>
    public static void Init()
    {
        uniqueUserId = GetUniqueUserId();
        clientVersion = Engine.current.program.version;
        clientPlatform = GetClientPlatform().ToString().ToLowerInvariant();
        _ = NetworkWatchdog.instance;
    }

    // The server knows one kind of client.
    public static ClientPlatform GetClientPlatform() => ClientPlatform.Android;

    static string GetUniqueUserId()
    {
        string own = NetworkSettings.isDeveloperBuild && File.Exists(developerIdFile) ? File.ReadAllText(developerIdFile).Trim() : "";
        return own.Length > 0 ? own : Engine.current.program.deviceId;
    }
}
