using Cindermoor.Interop;

namespace Orrery.Gameplay;

/// <summary>The line to the server that carries a match. Main thread only; its events are raised there too.</summary>
public interface IBattleSession : IDisposable
{
    /// <summary>The line is down, and did not come back for too long.</summary>
    event Action? onSessionDied;

    event Action<PlayerConnection>? onPlayerConnectionChange;
    event Action<BattlePong>? onPongReceived;

    /// <summary>The server's verdict. It may come after the session was disposed, for those who have left by then.</summary>
    event Action<BattleFinishMatchResponse>? onFinishMatchReceived;

    /// <summary>Null for battles on this machine.</summary>
    Uri? uri { get; }

    bool connectionDied { get; }

    /// <summary>The line is broken, and being laid anew.</summary>
    bool isBroken => false;

    /// <summary>The server has started anew and knows nothing of the match. It counts for nobody.</summary>
    bool isMatchForgotten => false;

    void Connect();

    /// <summary>The next packet of the others, in the order in which the server got them.</summary>
    bool ReceiveBattleSync(out BattleSync? packet);

    // Those who only watch send nothing but pings.
    void Send(BattleSync data);
    void SendPing(BattlePing data);
    void ReportStatistics(BattleStatistics stats);
    void SendElixirSelection(int elixirId);

    /// <summary>The last word; what comes after it is not sent. Only the first one counts.</summary>
    void Finish(BattleFinishMatchRequest request);
}
