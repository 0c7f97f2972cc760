using Loam.ECS.StatesHistory;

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

    readonly Dictionary<int, (HistoryEvent call, double time)> unknown = [];
    readonly Queue<int> order = new();

    public void Add(in HistoryEvent call, bool isFromServer)
    {
        if (!call.storeInHistory)
            return;
        if (!isFromServer)
        {
            if (unknown.TryAdd(call.localOrder, (call, Engine.current.time.unscaledNow)))
                order.Enqueue(call.localOrder);
        }
        else if (unknown.Remove(call.localOrder, out var direct) && !serializer.Serialize(direct.call).AsSpan().SequenceEqual(serializer.Serialize(call)))
        {
            network.CancelEvent(direct.call);
        }
    }

    public void TakeBackUnknown()
    {
        while (order.TryPeek(out int oldest))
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
