namespace Loam.ECS;

/// <summary>Sends calls into the running simulation, with the same effect on every peer.</summary>
public interface INetworkModuleBase
{
    /// <summary>The world replays a recorded battle and accepts no calls.</summary>
    void SetReplayMode(bool state);
    bool IsReplayMode();
    void SetTransporter(ITransporter? transporter);
    void SetSerializer(ISerializer? serializer);

    /// <summary>Whether ticks are being simulated again after a rollback.</summary>
    bool IsReverting();

    /// <summary>
    /// Registers the handler of a call. All peers must register the same ones in the same order. Registering a method again returns the same id.
    /// </summary>
    /// <param name="method">A method of the registered object. It runs inside a tick, on the object to which the call is addressed.</param>
    /// <param name="runLocalOnly">The call isn't sent. It runs immediately on every state that the world keeps.</param>
    RPCId RegisterRPC(Delegate method, bool runLocalOnly = false);

    /// <summary>Lets calls be addressed to this object. False if the ids are already used.</summary>
    /// <param name="objId">0 for the next free id.</param>
    bool RegisterObject(object obj, int objId = 0, int groupId = 0);

    /// <summary>Schedules a call for a future tick and sends it to the other peers. Only allowed between ticks.</summary>
    /// <exception cref="ArgumentException">A parameter can't be sent. The call runs nowhere.</exception>
    /// <exception cref="PacketException">The other peers would refuse the call. It runs nowhere.</exception>
    void RPC(object instance, RPCId rpcId, params object?[] parameters);
}
