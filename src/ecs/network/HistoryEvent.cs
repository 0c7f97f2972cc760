namespace Loam.ECS;

/// <summary>A remote call. It runs at the start of the same tick on every peer.</summary>
public struct HistoryEvent
{
    public Tick tick;

    /// <summary>The number of the sender.</summary>
    public int order;
    public int rpcId;

    /// <summary>Increases with each call of the sender.</summary>
    public int localOrder;
    public int objId;
    public int groupId;

    /// <summary>False for calls that run immediately on arrival and are never repeated.</summary>
    public bool storeInHistory;
    public object?[]? parameters;

    /// <summary>Calls of the same tick run in ascending order of this key. Two with the same key are the same call, received twice.</summary>
    public readonly long sortKey => (long)localOrder << 32 | (uint)order;

    public override readonly string ToString() =>
        $"Tick: {tick}, Order: {order}, LocalOrder: {localOrder}, objId: {objId}, groupId: {groupId}, rpcId: {rpcId}, parameters: {parameters?.Length ?? 0}";
}

/// <summary>Runs the handler of a call.</summary>
public interface IEventRunner
{
    void RunEvent(in HistoryEvent historyEvent);
}
