namespace Orrery.Gameplay;

/// <summary>
/// Commands that came straight from the other player. They count at once, so that the battle is quick, and decide nothing: what the
/// match's server hasn't got when its account of that time is complete is taken back.
/// </summary>
sealed class DirectCalls(NetworkModule network)
{
    static readonly LoamPackSerializer serializer = new();

    // By the calls' keys: sender and number.
    readonly Dictionary<long, HistoryEvent> unknown = [];
    readonly HashSet<long> decided = [];
    readonly List<long> missing = [];

    /// <summary>The other player has told only this machine something. From then on the server's word is waited for.</summary>
    bool isIgnored;

    /// <returns>False when the call has no effect here: the server's word counts, and has come or will come.</returns>
    public bool Take(in HistoryEvent call, bool isFromServer)
    {
        if (!call.storeInHistory)
            return isFromServer;
        long key = call.sortKey;
        if (!isFromServer)
            return !isIgnored && call.tick > network.settledTick && !decided.Contains(key) && unknown.TryAdd(key, call);
        decided.Add(key);
        if (unknown.Remove(key, out var direct) && !serializer.Serialize(direct).AsSpan().SequenceEqual(serializer.Serialize(call)))
            network.CancelEvent(direct);
        return true;
    }

    public void TakeBackMissing()
    {
        foreach (var (key, call) in unknown)
            if (call.tick <= network.settledTick)
                missing.Add(key);
        foreach (long key in missing)
        {
            unknown.Remove(key, out var direct);
            network.CancelEvent(direct);
        }
        if (missing.Count > 0 && !isIgnored)
            Log.Info("The other player's commands don't reach the server in time. Those that come straight from him are left out.");
        isIgnored |= missing.Count > 0;
        missing.Clear();
    }
}
