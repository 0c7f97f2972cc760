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

    /// <summary>For whom a request runs. One that an ended game has left behind never comes back.</summary>
    Engine? asking;

    /// <summary>Call it every second. Nothing happens while a request runs or a pause lasts.</summary>
    /// <param name="isDue">Whether the date that the server gave has passed.</param>
    public async Task Check(bool isDue)
    {
        if (!isDue)
        {
            (pauseSeconds, notBefore) = (1, default);
            return;
        }
        // A longer wait than any pause comes from a server whose clock was ahead.
        var engine = Engine.current;
        if (asking == engine || (notBefore - Server.now).TotalSeconds is > 0 and <= MostSeconds)
            return;
        asking = engine;
        try
        {
            await fetch();
        }
        finally
        {
            if (asking == engine)
                asking = null;
            notBefore = Server.now.AddSeconds(pauseSeconds);
            pauseSeconds = Math.Min(pauseSeconds * 2, MostSeconds);
        }
    }
}
