namespace Backend.Limits;

/// <summary>
/// Limits how fast a household can open connections and send requests that belong to no player's session. Battles of other players would have to wait for
/// them. Two hundred clients that start at once behind one address stay below.
/// </summary>
internal sealed class HouseholdRateLimit(TimeProvider clock)
{
    /// <summary>In requests, for a household.</summary>
    const double Burst = 50,
        PerSecond = 1000,
        MaxDebt = 8000;

    /// <summary>After this time a limit is as good as new.</summary>
    static readonly TimeSpan ResetInterval = TimeSpan.FromMinutes(1);

    readonly Lock gate = new();
    readonly Dictionary<ClientNetwork, RateLimit> limits = [];
    long lastReset = clock.GetTimestamp();

    /// <returns>How long the connection or request has to wait; null when it is refused.</returns>
    public TimeSpan? Acquire(ClientNetwork[] networks, double cost)
    {
        var longest = TimeSpan.Zero;
        foreach (var network in networks)
        {
            if (LimitOf(network).Acquire(clock, cost) is not { } delay)
                return null;
            longest = delay > longest ? delay : longest;
        }
        return longest;
    }

    RateLimit LimitOf(ClientNetwork network)
    {
        lock (gate)
        {
            if (clock.GetElapsedTime(lastReset) >= ResetInterval)
            {
                limits.Clear();
                lastReset = clock.GetTimestamp();
            }
            if (!limits.TryGetValue(network, out var limit))
                limits[network] = limit = new RateLimit(Burst * network.LimitFactor, PerSecond * network.LimitFactor, MaxDebt * network.LimitFactor);
            return limit;
        }
    }
}
