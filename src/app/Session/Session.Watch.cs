using Hollin.Screens;

namespace Orrery;

partial class Session
{
    CancellationTokenSource? ctsNoConnection;
    Screen? noConnectionScreenInstance;
    (DateTime server, double now)? lastPing;

    /// <summary>
    /// The server's time in UTC: that of its last word and what has passed since. The player's clock plays a part only
    /// before the first one.
    /// </summary>
    public DateTime GetServerTime()
    {
        var time = Engine.current.time;
        return lastPing is { } ping ? ping.server.AddSeconds(time.unscaledNow - ping.now) : time.utcNow.UtcDateTime;
    }

    void OnServerPingEvent(Pong pong)
    {
        lastPing = (pong.Timestamp.ToDateTime(), Engine.current.time.unscaledNow);
        HideNoConnection();
        StopNoConnectionTimer();
        ctsNoConnection = new CancellationTokenSource();
        WaitForNextPing(ctsNoConnection.Token).Forget();
    }

    void OnUnauthenticatedEvent()
    {
        StopNoConnectionTimer();
        HideNoConnection();
    }

    async Task WaitForNextPing(CancellationToken cancel)
    {
        // In steps: a machine that wakes up has slept for hours within one frame, and hears the server in those after it.
        const int steps = 10;
        for (int i = 0; i < steps; i++)
            await Engine.current.frame.Delay(NetworkSettings.config.noConnectionTimeout / steps, cancel: cancel);
        // Its word may have come in the frame in which the time was up.
        if (cancel.IsCancellationRequested)
            return;
        Log.Info("The server is silent.");
        noConnectionScreenInstance = ScreenStack.current.Open(NetworkSettings.config.noConnectionScreen);
        onConnectionLost?.Invoke();
    }

    void HideNoConnection()
    {
        noConnectionScreenInstance?.Hide();
        noConnectionScreenInstance = null;
    }

    void StopNoConnectionTimer()
    {
        ctsNoConnection?.Cancel();
        ctsNoConnection?.Dispose();
        ctsNoConnection = null;
    }
}
