using Loam.ECS;
using Orrery.Gameplay;
using NetworkModule = Loam.ECS.NetworkModuleBase;

namespace Orrery.Benchmarks.Liars;

/// <summary>
/// A game that tells the server one thing and the other player another. It leaves out, puts off, doubles, swaps and changes what it
/// says to either of them, by chance.
/// </summary>
/// <param name="number">Its player's, from 1.</param>
/// <param name="honest">The other one's world: what can be commanded is the same there.</param>
sealed class ChangedGame(Random random, int number, World honest)
{
    const int longestDelay = 120,
        pause = 15;

    static readonly LoamPackSerializer serializer = new();

    readonly List<(long due, byte[] packet)> toServer = [],
        toPlayer = [];

    // It has habits: some only hide a little, others lie with each word.
    readonly double falsehood = random.NextDouble(),
        pretendsToGiveUp = random.NextDouble() * 0.1;

    int calls;

    public void Play(long tick)
    {
        if (tick == pause)
            Say(tick, () => Make(honest.GetFeature<PlayersFeature>()!, "SelectElixir_RPC", number, -1));
        if (tick % pause != 0)
            return;
        var players = honest.GetFeature<PlayersFeature>()!;
        var (own, other) = (players.GetPlayerEntityByActorId(number), players.GetPlayerEntityByActorId(3 - number));
        var hall = other.Read<PlayerMainBase>().entity;
        var deck = own.Read<PlayerUnitsDeck>().deck;
        if (!hall.IsAlive() || deck.Length == 0)
            return;
        var target = hall.GetPosition();
        Say(
            tick,
            () =>
            {
                var card = deck[random.Next(deck.Length)];
                return Make(
                    "CreateUnit_RPC",
                    own,
                    new PlayerActionCreateUnit
                    {
                        unitType = card.type,
                        unitSlotId = card.slotId,
                        position = target,
                    }
                );
            }
        );
        Say(tick, () => Make("MoveAllUnits_RPC", own, new PlayerActionMoveAllUnits { position = random.Next(8) > 0 ? target : own.GetPosition() }));
        if (random.NextDouble() < pretendsToGiveUp)
            toPlayer.Add((tick, Pack(LiarsCommand.Delete(number, number, tick + 3, ++calls))));
        if (random.NextDouble() < falsehood * 0.1)
            toPlayer.Add((tick, Pack(HashOf(tick))));
    }

    /// <summary>What reaches the server by now, and what the other player.</summary>
    public IEnumerable<byte[]> TakeForServer(long tick) => Take(toServer, tick);

    public IEnumerable<byte[]> TakeForPlayer(long tick) => Take(toPlayer, tick);

    static List<byte[]> Take(List<(long due, byte[] packet)> from, long tick)
    {
        var due = from.FindAll(entry => entry.due <= tick).ConvertAll(static entry => entry.packet);
        from.RemoveAll(entry => entry.due <= tick);
        return due;
    }

    /// <param name="make">Something else each time.</param>
    void Say(long tick, Func<HistoryEvent> make)
    {
        calls++;
        var call = make() with { order = number, localOrder = calls, tick = tick + 3, storeInHistory = true };
        var other =
            random.NextDouble() < falsehood * 0.3
                ? make() with
                {
                    order = number,
                    localOrder = calls,
                    tick = tick + random.Next(-60, 30),
                    storeInHistory = true,
                }
                : call;
        Send(toServer, tick, call);
        Send(toPlayer, tick, other);
    }

    void Send(List<(long due, byte[] packet)> to, long tick, HistoryEvent call)
    {
        double fate = random.NextDouble() / Math.Max(0.01, falsehood);
        if (fate < 0.2)
            return;
        to.Insert(fate < 0.3 ? random.Next(to.Count + 1) : to.Count, (tick + (fate < 0.5 ? random.Next(longestDelay) : random.Next(4)), Pack(call)));
        if (fate is > 0.4 and < 0.6)
            to.Add((tick + random.Next(longestDelay), Pack(call with { tick = call.tick + random.Next(2) })));
    }

    HistoryEvent Make(string name, Entity own, object action) => Make(honest.GetFeature<InputFeature>()!, name, own, action);

    HistoryEvent Make(object feature, string name, params object[] parameters)
    {
        var network = honest.GetModule<Gameplay.NetworkModule>()!;
        int id = network.handlers.First(entry => entry.Value.Method.Name == name).Key;
        return network.GetHistoryEvent(feature, number, 0, default, id, parameters);
    }

    HistoryEvent HashOf(long tick) =>
        new()
        {
            order = number,
            localOrder = ++calls,
            rpcId = NetworkModule.SYNC_RPC_ID,
            objId = -1,
            groupId = -1,
            parameters = [(Tick)(tick / 64 * 64), random.Next()],
        };

    static byte[] Pack(HistoryEvent call) => serializer.Serialize(call);
}
