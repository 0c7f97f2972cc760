namespace Loam.ECS;

/// <summary>A remote call that runs at the start of a tick, on every peer.</summary>
public struct HistoryEvent
{
    public Tick tick;

    /// <summary>Who sent it.</summary>
    public int order;
    public int rpcId;

    /// <summary>Grows with each call of a sender.</summary>
    public int localOrder;
    public int objId;
    public int groupId;

    /// <summary>False for calls that run at once on arrival and are never repeated.</summary>
    public bool storeInHistory;
    public object?[]? parameters;

    /// <summary>Calls of one tick run in ascending order of this; two with the same key are one call that arrived twice.</summary>
    public readonly long sortKey => (long)localOrder << 32 | (uint)order;

    public override readonly string ToString() =>
        $"Tick: {tick}, Order: {order}, LocalOrder: {localOrder}, objId: {objId}, groupId: {groupId}, rpcId: {rpcId}, parameters: {parameters?.Length ?? 0}";
}

/// <summary>Runs the handler of a call.</summary>
public interface IEventRunner
{
    void RunEvent(in HistoryEvent historyEvent);
}
