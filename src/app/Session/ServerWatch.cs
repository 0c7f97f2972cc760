using Hollin.Screens;

namespace Orrery;

/// <summary>Hears the server's pings: knows its time, and tells when it has been silent for too long.</summary>
/// <param name="listenAnew">Called before that, while there is still time for a new line to bring the next ping.</param>
/// <param name="connectionLost">Called after the player has read of it.</param>
sealed class ServerWatch(Action listenAnew, Action connectionLost)
{
    // In steps: a machine that wakes up has slept for hours within one frame, and hears the server in those after it.
    const int steps = 10,
        stepsWithOldLine = 7;

    CancellationTokenSource? ctsNoConnection;
    Screen? noConnectionScreenInstance;
    (DateTime server, double now)? lastPing;

    public DateTime GetServerTime()
    {
        var time = Engine.current.time;
        return lastPing is { } ping ? ping.server.AddSeconds(time.unscaledNow - ping.now) : time.utcNow.UtcDateTime;
    }

    public void Hear(Pong pong)
    {
        lastPing = (pong.Timestamp.ToDateTime(), Engine.current.time.unscaledNow);
        HideNoConnection();
        Stop();
        ctsNoConnection = new CancellationTokenSource();
        WaitForNextPing(ctsNoConnection.Token).Forget();
    }

    /// <summary>Until the next ping. What the player reads stays.</summary>
    public void Stop()
    {
        ctsNoConnection?.Cancel();
        ctsNoConnection?.Dispose();
        ctsNoConnection = null;
    }

    public void HideNoConnection()
    {
        noConnectionScreenInstance?.Hide();
        noConnectionScreenInstance = null;
    }

    async Task WaitForNextPing(CancellationToken cancel)
    {
        for (int i = 0; i < steps; i++)
        {
            if (i == stepsWithOldLine)
                listenAnew();
            await Engine.current.frame.Delay(NetworkSettings.config.noConnectionTimeout / steps, cancel: cancel);
        }
        // Its word may have come in the frame in which the time was up.
        if (cancel.IsCancellationRequested)
            return;
        Log.Info("The server is silent.");
        noConnectionScreenInstance = ScreenStack.current.Open(NetworkSettings.config.noConnectionScreen);
        connectionLost();
    }
}
