namespace Orrery.Gameplay;

/// <summary>
/// Calls that came straight from the other player. They count at once, but only what the match's server has got too stays: else he
/// could fight one battle against this player and another one for the server.
/// </summary>
sealed class DirectCalls(NetworkModule network)
{
    // Seconds. By then the server has given him up if his line to it is broken.
    const double patience = 16.0;

    static readonly LoamPackSerializer serializer = new();

    // By the calls' keys: sender and number.
    readonly Dictionary<long, (HistoryEvent call, double time)> unknown = [];
    readonly Queue<long> order = new();
    readonly HashSet<long> decided = [];

    /// <returns>False when the server's word about this call has come sooner, and counts.</returns>
    public bool Take(in HistoryEvent call, bool isFromServer)
    {
        if (!call.storeInHistory)
            return true;
        long key = call.sortKey;
        if (isFromServer)
        {
            decided.Add(key);
            if (unknown.Remove(key, out var direct) && !serializer.Serialize(direct.call).AsSpan().SequenceEqual(serializer.Serialize(call)))
                network.CancelEvent(direct.call);
            return true;
        }
        if (decided.Contains(key))
            return false;
        if (unknown.TryAdd(key, (call, Engine.current.time.unscaledNow)))
            order.Enqueue(key);
        return true;
    }

    public void TakeBackUnknown()
    {
        while (order.TryPeek(out long oldest))
        {
            if (unknown.TryGetValue(oldest, out var direct))
            {
                if (Engine.current.time.unscaledNow - direct.time < patience || network.battleSession is { isBroken: true } or { connectionDied: true })
                    return;
                network.CancelEvent(direct.call);
                unknown.Remove(oldest);
            }
            order.Dequeue();
        }
    }
}
