using Hollin;

namespace Loam.ECS;

// Detects whether the peers still simulate the same battle. Each peer reports the hashes of the states that leave its history, since rollbacks no longer
// change them.
public partial class StatesHistoryModule<TState>
{
    // PERF: sorted lists that are read by index. Enumerating a sorted dictionary allocates 6.7 KB per tick.
    readonly SortedList<long, SortedList<int, int>> hashes = [];
    readonly Queue<(Tick tick, int hash)> settled = new();
    Tick lastSettledTick = Tick.Invalid;
    int playersCount;

    /// <summary>Two peers have reported different hashes for this tick.</summary>
    public Action<Tick>? onRemoteHashFail { get; set; }

    /// <summary>All players have reported the same hash for this tick.</summary>
    public Action<Tick>? gotValidState { get; set; }

    public void SetPlayersCount(int count) => playersCount = count;

    public bool TryTakeSettledHash(out Tick tick, out int hash)
    {
        bool isThere = settled.TryDequeue(out var next);
        (tick, hash) = next;
        return isThere;
    }

    public void StopComparing()
    {
        repairedUpTo = Tick.MaxValue;
        hashes.Clear();
    }

    /// <summary>Whether all calls before this tick have arrived. After a disconnect a peer only knows half of the battle, so it reports no hashes.</summary>
    protected virtual bool IsComplete(Tick tick) => true;

    /// <summary>The hash that peers compare. It should reveal a desync quickly, so that little has to be simulated again.</summary>
    protected virtual int HashOf(TState state) => state.GetHash();

    public void SetSyncHash(int orderId, Tick tick, int hash)
    {
        if (tick <= repairedUpTo)
            return;
        if (!hashes.TryGetValue(tick, out var ofTick))
            hashes.Add(tick, ofTick = []);
        ofTick[orderId] = hash;
        ForgetHashesUpTo(tick - GetCacheSize());
    }

    void ReleaseState(TState state)
    {
        if (!world.IsReverting() && state.tick > lastSettledTick && IsComplete(state.tick))
        {
            lastSettledTick = state.tick;
            settled.Enqueue((state.tick, HashOf(state)));
        }
        CheckRepair(state);
        KeepUntilConfirmed(state);
    }

    void CheckHash(Tick currentTick)
    {
        var validTick = Tick.Invalid;
        for (int i = 0; i < hashes.Count; i++)
        {
            long tick = hashes.GetKeyAtIndex(i);
            var ofTick = hashes.GetValueAtIndex(i);
            if (FindMismatch(ofTick) is { } mismatch)
            {
                // The exception is always thrown here, and perhaps in every tick, so the stack trace is useless.
                using (NoStackTrace.All)
                    Log.Error($"[World #{world.id}] Remote Hash (Client Id: {mismatch.order}): {tick}:{mismatch.hash}, Local Hash: {tick}:{mismatch.other}");
                // While old ticks are simulated again, the tick with the error may be later than the current one.
                ForgetHashesUpTo(Math.Max(tick, currentTick.v));
                onRemoteHashFail?.Invoke(tick);
                reportedMismatch = (tick, world.networkModule is NetworkModuleBase network ? ofTick.GetValueOrDefault(network.GetRPCOrder()) : 0);
                TriggerResimulationFromValidState(currentTick);
                return;
            }
            if (playersCount < 1 || ofTick.Count != playersCount)
                continue;
            gotValidState?.Invoke(tick);
            UpdateLongStateStorage(tick);
            validTick = tick;
        }
        ForgetHashesUpTo(validTick);
    }

    static (int order, int hash, int other)? FindMismatch(SortedList<int, int> ofTick)
    {
        int previous = 0;
        for (int i = 0; i < ofTick.Count; i++)
        {
            int hash = ofTick.GetValueAtIndex(i);
            if (previous != 0 && hash != previous)
                return (ofTick.GetKeyAtIndex(i), hash, previous);
            previous = hash;
        }
        return null;
    }

    void ForgetHashesUpTo(Tick tick)
    {
        int count = 0;
        while (count < hashes.Count && hashes.GetKeyAtIndex(count) <= tick)
            count++;
        for (; count > 0; count--)
            hashes.RemoveAt(0);
    }
}
