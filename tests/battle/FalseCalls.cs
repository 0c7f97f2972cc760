using Loam.ECS;
using Orrery.Gameplay;
using NetworkModule = Orrery.Gameplay.NetworkModule;

namespace Orrery.Testing;

/// <summary>Every call that fits into a packet, sent by one player about another player's entities.</summary>
static class FalseCalls
{
    static readonly LoamPackSerializer serializer = new();

    /// <param name="sender">Number of the sending player, from 1.</param>
    /// <param name="owner">Owner of the entities in the calls. The sender's own are legal.</param>
    public static IEnumerable<(CallRight? right, HistoryEvent call)> Make(World world, int sender, int owner, Tick tick)
    {
        var network = world.GetModule<NetworkModule>()!;
        int localOrder = 0;
        foreach (var (rpcId, handler) in network.handlers.OrderBy(static entry => entry.Key))
        {
            object?[] parameters = [.. handler.Method.GetParameters().Select(parameter => MakeValue(world, parameter.ParameterType, owner))];
            var call = network.GetHistoryEvent(handler.Target!, sender, ++localOrder, tick, rpcId, parameters) with
            {
                storeInHistory = handler.Target != network,
            };
            if (IsPackable(call))
                yield return (CallRights.Find(handler.Method), call);
        }
    }

    static object? MakeValue(World world, Type type, int owner) =>
        type == typeof(Entity) ? world.GetFeature<PlayersFeature>()!.GetPlayerEntityByActorId(owner)
        : type == typeof(int) ? owner
        : type == typeof(byte[]) ? serializer.Serialize(new HistoryEvent { order = owner, parameters = [] })
        : type.IsValueType ? Activator.CreateInstance(type)
        : null;

    static bool IsPackable(in HistoryEvent call)
    {
        try
        {
            return serializer.Serialize(call).Length > 0;
        }
        catch (Exception e) when (e is PacketException or ArgumentException or NotSupportedException)
        {
            return false;
        }
    }
}
