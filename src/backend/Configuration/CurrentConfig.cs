namespace Backend.Configuration;

/// <summary>Hands out the configuration of the moment, and makes a new one when a season ends or the clock is set.</summary>
internal sealed class CurrentConfig(Content content, TimeProvider clock)
{
    Content content = content;
    readonly Lock gate = new();
    volatile GameConfig? current;

    /// <summary>From now on another content holds.</summary>
    /// <returns>False when it is the one that holds already.</returns>
    public bool Replace(Content changed)
    {
        lock (gate)
        {
            if (changed.Equals(content))
                return false;
            (content, current) = (changed, null);
            return true;
        }
    }

    public DateTime Now => clock.GetUtcNow().UtcDateTime;

    public GameConfig Current
    {
        get
        {
            var now = Now;
            if (current is { } valid && valid.HoldsAt(now))
                return valid;
            lock (gate)
            {
                if (current is null || !current.HoldsAt(now))
                    current = new GameConfig(content, now);
                return current;
            }
        }
    }
}
