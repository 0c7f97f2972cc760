namespace Hollin.Testing;

static class ServerLog
{
    /// <summary>The web server warns of its late heartbeats, which says only that the machine is busy.</summary>
    public static bool IsOfBusyMachine(string text) => text.Contains("the heartbeat has been running");
}
