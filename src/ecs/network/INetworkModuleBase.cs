using System.Reflection;
using Loam.ECS.Network;

namespace Loam.ECS;

/// <summary>The way from outside into a running simulation, the same on every peer.</summary>
public interface INetworkModuleBase
{
    void SetReplayMode(bool state);
    bool IsReplayMode();
    void SetTransporter(ITransporter? transporter);
    void SetSerializer(ISerializer? serializer);

    /// <summary>Ticks that were simulated before are being simulated again.</summary>
    bool IsReverting();

    /// <summary>Registers a handler. All peers register the same ones in the same order.</summary>
    /// <param name="runLocalOnly">Not sent; runs at once on every state that the world keeps.</param>
    RPCId RegisterRPC(MethodInfo method, bool runLocalOnly = false);

    /// <param name="objId">0 for the next free number.</param>
    bool RegisterObject(object obj, int objId = 0, int groupId = 0);

    /// <summary>Schedules the call for a coming tick and sends it to the others. Only between ticks.</summary>
    void RPC<T1, T2>(object instance, RPCId rpcId, T1 p1, T2 p2);
}
