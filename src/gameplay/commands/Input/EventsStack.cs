namespace Orrery.Gameplay;

/// <summary>
/// Commands that wait to be sent. A new command replaces an earlier one of the same kind and keeps its place in the queue, so that rapid clicks cause
/// little traffic.
/// </summary>
public sealed class EventsStack(World world, object obj, float sendingDelay)
{
    readonly List<(RPCId rpcId, object?[] parameters)> events = [];
    float sendDelayAccumulator;

    public void Add(RPCId rpcId, params object?[] parameters)
    {
        int known = events.FindIndex(e => e.rpcId == rpcId);
        if (known >= 0)
            events[known] = (rpcId, parameters);
        else
            events.Add((rpcId, parameters));
    }

    public void Update(float deltaTime)
    {
        sendDelayAccumulator += deltaTime;
        if (sendingDelay > sendDelayAccumulator)
            return;
        sendDelayAccumulator = 0f;
        Push();
    }

    /// <summary>Sends all commands. If one causes an exception, it is dropped, and the remaining ones are sent next time.</summary>
    public void Push()
    {
        while (events.Count > 0)
        {
            var (rpcId, parameters) = events[0];
            events.RemoveAt(0);
            world.GetModule<NetworkModule>()!.RPC(obj, rpcId, parameters);
        }
    }
}
