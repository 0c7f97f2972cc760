namespace Orrery.Meta;

/// <summary>
/// Asks the server again while something is due there. One request at a time; as long as the answers move nothing, or
/// fail, the pauses grow from 1 to 60 seconds.
/// </summary>
sealed class Refetch(Func<Task> fetch)
{
    const int MostSeconds = 60;

    DateTime notBefore;
    int pauseSeconds = 1;
    bool isPending;

    /// <summary>Whose pauses and requests these are. An ended game's request may never come back, or come back in the next one.</summary>
    Engine? game;

    /// <summary>Call it every second. Nothing happens while a request runs or a pause lasts.</summary>
    /// <param name="isDue">Whether the date that the server gave has passed.</param>
    public async Task Check(bool isDue)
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
        // A longer wait than any pause comes from a server whose clock was ahead.
        if (isPending || (notBefore - Server.now).TotalSeconds is > 0 and <= MostSeconds)
            return;
        isPending = true;
        try
        {
            await fetch();
        }
        finally
        {
            if (game == engine)
                (isPending, notBefore, pauseSeconds) = (false, Server.now.AddSeconds(pauseSeconds), Math.Min(pauseSeconds * 2, MostSeconds));
        }
    }
}
