using Backend.Referees;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;
using Loam.ECS;

namespace Backend.Matches;

/// <summary>Reads what players have told and commanded.</summary>
internal static class MatchCourses
{
    // Slow hands. Busy ones give two orders a second.
    const double SecondsPerOrder = 10;

    // Games tell one every two seconds, ten seconds late, and fewer when they are busy.
    const double SecondsPerHash = 5,
        SecondsBeforeHashes = 20;

    /// <summary>From 1, as a player's commands are marked; 0 for those who don't play.</summary>
    public static int NumberOf(MatchInfo match, long player) =>
        match.Players.Where(one => one.Slot != MatchPlayerSlot.Spectator).ToList().FindIndex(one => one.Profile.Id == player) + 1;

    public static FinishMatchResult ResultOf(long player, BattleFinishMatchRequest? report) =>
        report?.Players.FirstOrDefault(one => one.Id == player)?.Result ?? FinishMatchResult.Undefined;

    public static PlayerBattleStatistics? StatisticsOf(long player, BattleStatistics? statistics) =>
        statistics?.Statistics.FirstOrDefault(one => one.PlayerId == player);

    /// <summary>Whether all who play have given orders throughout, and told of a battle that their machines have simulated.</summary>
    public static bool IsFought(MatchRecord match, double seconds)
    {
        var (orders, hashes) = (new Dictionary<int, int>(), new Dictionary<int, int>());
        foreach (var word in match.Course)
            if (
                word.TryUnpack(out BattleSync packet)
                && Serializer.TryReadHeader(packet.Data.ToByteArray(), out var call)
                && (call.storeInHistory || call.rpcId == NetworkModuleBase.SYNC_RPC_ID)
            )
            {
                var counts = call.storeInHistory ? orders : hashes;
                counts[call.order] = counts.GetValueOrDefault(call.order) + 1;
            }
        return match
            .Players.Select(player => NumberOf(match.Match, player.Player))
            .All(number =>
                orders.GetValueOrDefault(number) * SecondsPerOrder >= seconds
                && hashes.GetValueOrDefault(number) * SecondsPerHash >= seconds - SecondsBeforeHashes
            );
    }

    /// <summary>Whether the machines still had different battles at the end. What they have brought together again is one battle.</summary>
    public static bool HavePartedHashes(IEnumerable<Any> course)
    {
        var hashes = new Dictionary<long, int>();
        var lastEqual = (Tick: -1L, IsSame: true);
        foreach (var word in course)
        {
            if (!word.TryUnpack(out BattleSync packet) || !TryReadHash(packet, out long tick, out int hash))
                continue;
            if (!hashes.TryAdd(tick, hash) && tick > lastEqual.Tick)
                lastEqual = (tick, hashes[tick] == hash);
        }
        return !lastEqual.IsSame;
    }

    public static bool TryReadHash(BattleSync packet, out long tick, out int hash)
    {
        (tick, hash) = (0, 0);
        if (ReadCall(packet, NetworkModuleBase.SYNC_RPC_ID) is not [Loam.ECS.Tick told, int value])
            return false;
        (tick, hash) = (told.v, value);
        return true;
    }

    /// <summary>Which one the player has drunk; 0 for none. His first choice counts, and only of what he has brought.</summary>
    public static int ElixirOf(MatchRecord match, long player)
    {
        int number = NumberOf(match.Match, player);
        foreach (var word in match.Course)
            if (word.TryUnpack(out BattleSync packet) && ReadCall(packet, BattleCallNumbers.SelectElixir) is [int chooser, int elixir] && chooser == number)
                return match.Match.Players.First(one => one.Profile.Id == player).Elixirs.Any(own => own.Id == elixir) ? elixir : 0;
        return 0;
    }

    /// <returns>What comes with the call; null for another one, and for rubbish.</returns>
    static object?[]? ReadCall(BattleSync packet, int rpcId)
    {
        byte[] bytes = packet.Data.ToByteArray();
        if (!Serializer.TryReadHeader(bytes, out var call) || call.rpcId != rpcId)
            return null;
        try
        {
            return Serializer.UnpackStatic<Loam.ECS.HistoryEvent>(bytes, Plain).parameters;
        }
        catch (PacketException)
        {
            return null;
        }
    }

    static readonly Serializers Plain = new();
}
