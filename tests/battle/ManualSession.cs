using Cindermoor.Interop;
using Google.Protobuf;
using Google.Protobuf.WellKnownTypes;
using Orrery.Gameplay;

namespace Orrery.Testing;

/// <summary>A line to a match's server on which nothing moves by itself.</summary>
sealed class HeldLine : IBattleSession
{
    readonly Queue<IMessage> course = new();
    bool isFinished;

    public event Action<PlayerConnection>? onPlayerConnectionChange;
    public event Action<BattlePong>? onPongReceived;
    public event Action<BattleFinishMatchResponse>? onFinishMatchReceived;

    public event Action? onSessionDied
    {
        add { }
        remove { }
    }

    /// <summary>What the game wants to tell the server, the oldest first.</summary>
    public Queue<Any> said { get; } = new();

    public Uri? uri => null;
    public bool connectionDied => false;

    /// <summary>The server's next word arrives.</summary>
    public void Bring(Any word)
    {
        if (word.TryUnpack(out BattleSync packet))
            course.Enqueue(packet);
        else if (word.TryUnpack(out PlayerConnection connection))
            course.Enqueue(connection);
        else if (word.TryUnpack(out BattlePong pong))
            onPongReceived?.Invoke(pong);
        else if (word.TryUnpack(out BattleFinishMatchResponse verdict))
            onFinishMatchReceived?.Invoke(verdict);
    }

    public bool ReceiveBattleSync(out BattleSync? packet)
    {
        while (course.TryDequeue(out var next))
        {
            packet = next as BattleSync;
            if (packet != null)
                return true;
            onPlayerConnectionChange?.Invoke((PlayerConnection)next);
        }
        packet = null;
        return false;
    }

    public void Connect() => SendPing(new BattlePing { Timestamp = NetworkModule.Now() });

    public void Send(BattleSync data) => Say(data);

    public void SendPing(BattlePing data) => Say(data);

    public void ReportStatistics(BattleStatistics stats) => Say(stats);

    public void SendElixirSelection(int elixirId) => Say(new BattleUseElixir { ElixirId = elixirId });

    public void Finish(BattleFinishMatchRequest request)
    {
        Say(request);
        isFinished = true;
    }

    public void Dispose() { }

    void Say(IMessage word)
    {
        if (!isFinished)
            said.Enqueue(Any.Pack(word));
    }
}
