namespace Loam.ECS;

/// <summary>The way from outside into a running simulation, the same on every peer.</summary>
public interface INetworkModuleBase
{
    /// <summary>The world plays a recorded battle and takes no calls.</summary>
    void SetReplayMode(bool state);
    bool IsReplayMode();
    void SetTransporter(ITransporter? transporter);
    void SetSerializer(ISerializer? serializer);

    /// <summary>Ticks that were simulated before are being simulated again.</summary>
    bool IsReverting();

    /// <summary>Registers a handler. All peers register the same ones in the same order. The same method gets the same id again.</summary>
    /// <param name="method">A method of the registered object; it runs on the object that the call names, inside a tick.</param>
    /// <param name="runLocalOnly">Not sent; runs at once on every state that the world keeps.</param>
    RPCId RegisterRPC(Delegate method, bool runLocalOnly = false);

    /// <summary>Makes an object the target of calls. False when the ids are taken.</summary>
    /// <param name="objId">0 for the next free number.</param>
    bool RegisterObject(object obj, int objId = 0, int groupId = 0);

    /// <summary>Schedules a call for a coming tick and sends it to the other peers. Only between ticks.</summary>
    void RPC(object instance, RPCId rpcId, params object?[] parameters);
}
