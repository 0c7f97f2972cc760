using Backend.Accounts;
using Backend.Configuration;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;
using Grpc.Core;
using Loam.ECS.Network;
using Loam.ECS.StatesHistory;

namespace Backend.Matches;

/// <summary>
/// A battle with people in it. The server doesn't know its rules: it passes the players' packets on in one order, keeps them
/// for those who come later, and knows who is there.
/// </summary>
internal sealed partial class Match
{
    /// <summary>How long a broken connection may take to come back.</summary>
    static readonly TimeSpan LongestAbsence = TimeSpan.FromSeconds(15);

    static readonly TimeSpan LongestStart = TimeSpan.FromSeconds(40);

    // As the clients simulate it, and refuse by it what others send them directly.
    const double SecondsPerTick = 0.033,
        CallWindow = 10;

    // Far more than hands can do.
    const int MostPacketsAtOnce = 300,
        MostPacketsPerSecond = 30;

    readonly Lock gate = new();
    readonly MatchInfo info;
    readonly Seat[] seats;
    readonly CurrentConfig config;
    readonly TimeProvider clock;
    readonly ILogger log;

    /// <summary>With the seat that has sent it, and the only one that it is for, if it isn't for all others.</summary>
    readonly List<(Seat? From, Seat? To, Any Packet)> packets = [];

    /// <param name="people">In the order of the match's players, without a bot.</param>
    public Match(MatchInfo info, IEnumerable<Player> people, CurrentConfig config, TimeProvider clock, ILogger log)
    {
        this.info = info;
        this.config = config;
        this.clock = clock;
        this.log = log;
        var numbers = info.Players.Where(player => player.Slot != MatchPlayerSlot.Spectator).Select(player => player.Profile.Id).ToList();
        seats = [.. people.Select(player => new Seat(player, numbers.IndexOf(player.Id) + 1))];
        foreach (var seat in Players)
            AwaitReturn(seat, LongestStart);
    }

    public MatchInfo Info => info;

    IEnumerable<Seat> Players => seats.Where(seat => seat.Plays);

    public Seat? Find(Player player) => Array.Find(seats, seat => seat.Player == player);

    /// <param name="received">How many packets he has got before his line broke.</param>
    public Connection Join(Seat seat, int received)
    {
        lock (gate)
        {
            seat.Absence?.Dispose();
            if (seat.Connection is { } former)
            {
                former.IsReplaced = true;
                former.Changed.Release();
            }
            var connection = seat.Connection = new Connection();
            for (; received > 0 && connection.Next < packets.Count; connection.Next++)
                received -= IsFor(packets[connection.Next], seat) ? 1 : 0;
            foreach (var other in Players.Where(other => other != seat && (other.IsGone || other.Connection is not null)))
                Tell(seat, PresenceOf(other));
            if (seat.Verdict is { } verdict)
                Tell(seat, verdict);
            if (seat.Plays && !seat.IsGone)
                TellOthers(seat, PresenceOf(seat));
            connection.Changed.Release();
            return connection;
        }
    }

    /// <param name="isWanted">He has said goodbye. Else he may come back.</param>
    public void Leave(Seat seat, Connection connection, bool isWanted)
    {
        lock (gate)
        {
            if (seat.Connection != connection)
                return;
            seat.Connection = null;
            if (!seat.Plays || seat.IsGone || seat.Report is not null)
                return;
            if (isWanted)
                GiveUp(seat);
            else
                AwaitReturn(seat, LongestAbsence);
        }
    }

    /// <exception cref="RpcException">He sends without measure.</exception>
    public void Receive(Seat seat, Connection connection, Any message)
    {
        lock (gate)
        {
            if (message.TryUnpack(out BattlePing ping))
                Tell(seat, new BattlePong { Ping = ping, Timestamp = Timestamp.FromDateTime(config.Now) });
            else if (!seat.Plays || seat.Connection != connection)
                return;
            else if (message.TryUnpack(out BattleSync packet))
                Relay(seat, packet, message);
            else if (message.TryUnpack(out BattleStatistics statistics))
                seat.Statistics = statistics;
            else if (message.TryUnpack(out BattleUseElixir elixir))
                seat.ElixirId = elixir.ElixirId;
            else if (message.TryUnpack(out BattleFinishMatchRequest report))
                Finish(seat, connection, report);
        }
    }

    /// <summary>Writes all that the person should hear, until the match is over for him.</summary>
    public async Task SendAsync(Seat seat, Connection connection, IServerStreamWriter<Any> answers, CancellationToken end)
    {
        while (!IsOver(connection))
        {
            await connection.Changed.WaitAsync(end);
            while (TakeNext(seat, connection) is { } message)
                await answers.WriteAsync(message, end);
        }
    }

    /// <summary>He says no more, but may go on listening.</summary>
    public void EndRequests(Connection connection)
    {
        lock (gate)
            connection.HasSaidAll = true;
        connection.Changed.Release();
    }

    bool IsOver(Connection connection)
    {
        lock (gate)
            return connection.IsReplaced || (connection.HasSaidAll && connection.News.Count == 0);
    }

    Any? TakeNext(Seat seat, Connection connection)
    {
        lock (gate)
        {
            while (connection.Next < packets.Count)
                if (packets[connection.Next++] is var entry && IsFor(entry, seat))
                    return entry.Packet;
            return connection.News.TryDequeue(out var news) ? news : null;
        }
    }

    static bool IsFor((Seat? From, Seat? To, Any Packet) entry, Seat seat) => entry.To is null ? entry.From != seat : entry.To == seat;

    void Relay(Seat seat, BattleSync packet, Any message)
    {
        double time = (config.Now - info.Timestamp.ToDateTime()).TotalSeconds;
        if (++seat.SentPackets > MostPacketsAtOnce + MostPacketsPerSecond * Math.Max(0, time))
            throw new RpcException(new Status(StatusCode.ResourceExhausted, "Too many packets."));

        // Against a bot nobody else listens.
        if (
            seats.Length < 2
            || !Serializer.TryReadHeader(packet.Data.ToByteArray(), out var call)
            || call.order != seat.Number
            || call.localOrder <= seat.LastCall
        )
            return;
        seat.LastCall = call.localOrder;
        if (call.storeInHistory && Math.Abs(call.tick.v * SecondsPerTick - time) > CallWindow)
            packets.Add((null, seat, Any.Pack(new BattleSync { Data = Google.Protobuf.ByteString.CopyFrom(TakeBack(packet.Data.ToByteArray())) })));
        else
            packets.Add((seat, null, message));
        Wake();
    }

    // For the others it would mean to simulate half the battle again; so it must not have happened for its sender either.
    static byte[] TakeBack(byte[] refused) =>
        Serializer.PackStatic(
            new HistoryEvent
            {
                order = NetworkModule.SERVER,
                rpcId = NetworkModule.CANCEL_EVENT_RPC_ID,
                objId = -1,
                groupId = -1,
                parameters = [refused],
            },
            new Serializers()
        );

    void AwaitReturn(Seat seat, TimeSpan patience) =>
        seat.Absence = clock.CreateTimer(
            _ =>
            {
                lock (gate)
                {
                    if (seat is { Connection: null, IsGone: false, Report: null })
                        GiveUp(seat);
                }
            },
            null,
            patience,
            Timeout.InfiniteTimeSpan
        );

    void GiveUp(Seat seat)
    {
        seat.IsGone = true;
        TellOthers(seat, PresenceOf(seat));
        JudgeWhenAllHaveReported();
    }

    static PlayerConnection PresenceOf(Seat seat) =>
        new() { ProfileId = seat.Player.Id, Status = seat.IsGone ? BattleConnectionStatus.Disconnected : BattleConnectionStatus.Connected };

    void TellOthers(Seat subject, Google.Protobuf.IMessage news)
    {
        foreach (var other in seats.Where(other => other != subject))
            Tell(other, news);
    }

    static void Tell(Seat seat, Google.Protobuf.IMessage news)
    {
        seat.Connection?.News.Enqueue(Any.Pack(news));
        seat.Connection?.Changed.Release();
    }

    void Wake()
    {
        foreach (var seat in seats)
            seat.Connection?.Changed.Release();
    }
}
