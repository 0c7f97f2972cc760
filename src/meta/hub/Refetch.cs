namespace Orrery.Meta;

/// <summary>
/// Fetches again while something is due. Runs one request at a time; while it stays due, or requests fail, pauses grow from 1 to 60 seconds.
/// </summary>
sealed class Refetch(Func<Task> fetch)
{
    const int MaxPauseSeconds = 60;

    DateTime notBefore;
    int pauseSeconds = 1;
    bool isPending;

    /// <summary>The game that the state above belongs to. A request of an ended game may never return, or return during the next game.</summary>
    Engine? game;

    /// <summary>Call it every second. Nothing happens while a request runs or a pause lasts.</summary>
    /// <param name="isDue">Whether the date that the server gave has passed.</param>
    public async Task FetchIfDue(bool isDue)
    {
        var engine = Engine.current;
        if (game != engine)
        {
            game = engine;
            isPending = false;
            pauseSeconds = 1;
            notBefore = default;
        }
        if (!isDue)
        {
            (pauseSeconds, notBefore) = (1, default);
            return;
        }
        // A longer wait than any pause means that the server's clock was ahead.
        if (isPending || (notBefore - Server.now).TotalSeconds is > 0 and <= MaxPauseSeconds)
            return;
        isPending = true;
        try
        {
            await fetch();
        }
        finally
        {
            if (game == engine)
                (isPending, notBefore, pauseSeconds) = (false, Server.now.AddSeconds(pauseSeconds), Math.Min(pauseSeconds * 2, MaxPauseSeconds));
        }
    }
}
