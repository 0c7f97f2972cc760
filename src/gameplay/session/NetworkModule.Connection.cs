using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;

namespace Orrery.Gameplay;

// Who is there, and what time it is.
public sealed partial class NetworkModule
{
    public enum ConnectStatus
    {
        None,
        Success,
        WrongMatchmakingStatus,
        EmptyProfile,
        EnemyLeft,
    }

    const float pingInterval = 2f,
        pingIntervalAtEnd = 0.2f;

    // The server's clock and its rounding.
    const int ticksOfDoubt = 2;

    const int announcements = 10;

    // Seconds. Clocks are never quite the same.
    const double usualLead = 1.5;

    readonly TransporterDefault transporterDefault = new();
    readonly MatchClock clock = new();
    readonly HashSet<long> connectedPlayerProfileIds = [],
        disconnectedPlayerProfileIds = [];
    readonly BattlePing battlePingPackage = new();

    /// <summary>Of those who play, in the order of their numbers.</summary>
    long[] playerIds = [];
    MatchInfo? match;
    CancellationTokenSource? ctsBattleSessionDied;
    IPeerLink? peerLink;
    RPCId p2pRoutineFinishedRpcId;
    bool p2pRoutineFinished;

    // The first frame asks for the time: how long the answer took that came while the battle was loaded, nobody knows.
    float timeSinceLastPing = pingInterval;

    /// <summary>Null before the battle is connected.</summary>
    public IBattleSession? battleSession { get; private set; }

    /// <summary>The profile of an opponent of whom nothing is heard; 0 while all is well. He may come back.</summary>
    public ObservableValue<long> awaitedPlayer { get; } = new();

    /// <summary>Up to this tick the server's account of the match is complete, and has arrived here: nothing changes it any more.</summary>
    public Tick settledTick { get; private set; }

    public bool hasDisconnectedPlayers => disconnectedPlayerProfileIds.Count > 0;

    /// <summary>The match is not as far as this battle, which stands still until then: the server's machine has slept.</summary>
    public bool isAheadOfServer { get; private set; }

    /// <summary>This player was away for so long that the match goes on without him.</summary>
    public bool isLeftBehind => IsDisconnected(localActorId);

    /// <summary>This machine's time as a stamp that the server sends back. It counts from the program's start and never jumps.</summary>
    public static Timestamp Now()
    {
        double now = Engine.current.time.unscaledNow;
        return new Timestamp { Seconds = (long)now, Nanos = (int)(now % 1.0 * 1e9) };
    }

    /// <summary>The player's number from 1; that of the first one for those who do not play.</summary>
    public int ConvertProfileIdToPlayerId(long profileId) => Math.Max(0, Array.IndexOf(playerIds, profileId)) + 1;

    /// <summary>Whether the server has told that the player is gone for good.</summary>
    public bool IsDisconnected(int playerId) => playerId >= 1 && playerId <= playerIds.Length && disconnectedPlayerProfileIds.Contains(playerIds[playerId - 1]);

    /// <summary>Starts the battle's clock and lets the players in. Those who play wait for nobody.</summary>
    /// <param name="isLocal">Nobody else takes part, and nothing is sent.</param>
    /// <param name="p2pConnectionTimeLimit">Seconds to look for a direct line to the other player, while the battle begins.</param>
    /// <param name="battleSessionConnectionTimeLimit">Seconds that those who only watch wait for the players.</param>
    public async Task<ConnectStatus> Connect(MatchmakeResponse response, bool isLocal, float p2pConnectionTimeLimit, float battleSessionConnectionTimeLimit)
    {
        if (response.Status != MatchmakingStatus.Complete)
            return ConnectStatus.WrongMatchmakingStatus;
        match = response.Match;
        playerIds = [.. PlayersFeature.PlayersOf(match).Select(static player => player.Profile.Id)];
        int ownActorId = Array.IndexOf(playerIds, BattleHost.account.profile.Id) + 1;
        localActorId = isLocal ? 1 : ownActorId;
        this.isLocal = isLocal;
        statesHistoryModule.SetPlayersCount(isLocal ? 0 : playerIds.Length);
        if (!isSpectator)
            connectedPlayerProfileIds.UnionWith(playerIds);
        ctsBattleSessionDied = new CancellationTokenSource();
        battleSession = BattleHost.current!.OpenSession(response);
        battleSession.onPlayerConnectionChange += OnPlayerConnectionChange;
        battleSession.onPongReceived += OnPongReceived;
        battleSession.onSessionDied += CancelOnBattleSessionDied;
        battleSession.onFinishMatchReceived += FinishMatch;
        battleSession.Connect();
        transporterDefault.Connect(battleSession);
        UpdateTime();
        ConnectDirectly(p2pConnectionTimeLimit);
        if (!isSpectator && !isLocal)
            NotifyP2PConnectionRoutineFinished(ctsBattleSessionDied.Token).Forget();
        // A replay, too, is seen as the player saw the match.
        world.AddMarker(new NetworkSetActivePlayer { playerId = Math.Max(1, ownActorId) });
        world.AddMarker(new NetworkPlayerConnectedTimeSynced());
        return isLocal || await WaitForPlayers(battleSessionConnectionTimeLimit) ? ConnectStatus.Success : ConnectStatus.EnemyLeft;
    }

    /// <summary>
    /// Whether what has happened by then is as the server knows it. A bot is patient: what couldn't be told to the server yet counts
    /// for its own time.
    /// </summary>
    public bool IsSettled(Tick tick) =>
        isLocal || tick <= settledTick || (match is { MatchWithBot: true } && battleSession is { isBroken: true } or { connectionDied: true });

    /// <summary>Whether packets take the direct way.</summary>
    public bool IsP2PUsed() => peerLink is { isDirect: true };

    protected override void ReceiveEventsAndApply()
    {
        // First, or a machine that wakes up judges what it has missed by the time at which it fell asleep.
        UpdateTime();
        base.ReceiveEventsAndApply();
    }

    protected override void ApplyTicksByState()
    {
        directCalls.TakeBackMissing();
        base.ApplyTicksByState();
    }

    protected override float GetSyncTime() => 0f;

    protected override void SendPing(float deltaTime)
    {
        timeSinceLastPing += deltaTime;
        var state = world.GetState<OrreryState>();
        if (timeSinceLastPing < (state.gameOver && !IsSettled(state.endTick) ? pingIntervalAtEnd : pingInterval))
            return;
        timeSinceLastPing = 0f;
        (battlePingPackage.Tick, battlePingPackage.Timestamp) = (world.GetCurrentTick().v, Now());
        battleSession?.SendPing(battlePingPackage);
        if (IsP2PUsed())
            pingStorage.AddValue(peerLink!.latency);
    }

    void ConnectDirectly(float seconds)
    {
        peerLink = BattleHost.current!.CreatePeerLink(transporterDefault);
        if (peerLink == null)
            return;
        SetTransporter(peerLink);
        peerLink.Connect(seconds).Forget();
    }

    async Task<bool> WaitForPlayers(float seconds)
    {
        double end = Engine.current.time.unscaledNow + seconds;
        var died = ctsBattleSessionDied!.Token;
        await Engine.current.frame.WaitUntil(() =>
            died.IsCancellationRequested
            || Engine.current.time.unscaledNow > end
            || (connectedPlayerProfileIds.Count + disconnectedPlayerProfileIds.Count >= playerIds.Length && (!isSpectator || p2pRoutineFinished))
        );
        // Whoever comes too late himself reads it, and how it has ended, in his battle.
        return !died.IsCancellationRequested && connectedPlayerProfileIds.Count == playerIds.Length && (!hasDisconnectedPlayers || isLeftBehind);
    }

    // For those who only watch: from now on the players' commands take the way on which they hear them.
    async Task NotifyP2PConnectionRoutineFinished(CancellationToken died)
    {
        for (int i = 0; i < announcements && !died.IsCancellationRequested; i++)
        {
            SystemRPC(this, p2pRoutineFinishedRpcId);
            await Engine.current.frame.Delay(1f, unscaled: true, died);
        }
    }

    void OnP2PConnectionRoutineFinishedNotification() => p2pRoutineFinished = true;

    void OnPlayerConnectionChange(PlayerConnection connection)
    {
        if (Array.IndexOf(playerIds, connection.ProfileId) < 0 || disconnectedPlayerProfileIds.Contains(connection.ProfileId))
            return;
        awaitedPlayer.Value = connection.Status == BattleConnectionStatus.Silent ? connection.ProfileId : 0;
        if (connection.Status == BattleConnectionStatus.Connected)
            connectedPlayerProfileIds.Add(connection.ProfileId);
        if (connection.Status != BattleConnectionStatus.Disconnected)
            return;
        disconnectedPlayerProfileIds.Add(connection.ProfileId);
        // For this player the others do it, at the tick that counts. What he has commanded since then is in his own battle only.
        if (isLeftBehind)
            statesHistoryModule.StopComparing();
        else
            world.AddMarker(new NetworkPlayerDisconnected { playerId = ConvertProfileIdToPlayerId(connection.ProfileId) });
    }

    void OnPongReceived(BattlePong pong)
    {
        double sentAt = ToSeconds(pong.Ping.Timestamp),
            now = Engine.current.time.unscaledNow;
        double matchTime = ToSeconds(pong.Timestamp) - ToSeconds(match!.Timestamp);
        clock.Add(matchTime, sentAt, now);
        Settle(pong.Ping.Tick, matchTime);
        if (!IsP2PUsed())
            pingStorage.AddValue((now - sentAt) * 0.5);
    }

    /// <summary>The server answers in order: it has all that this player had commanded by then, and has passed on all that it had.</summary>
    void Settle(long tick, double matchTime)
    {
        if (!match!.MatchWithBot)
            tick = Math.Min(tick, (long)((matchTime - mostHindsight) / world.GetTickTime()) - ticksOfDoubt);
        settledTick = Math.Max(settledTick.v, tick);
    }

    /// <summary>Never back: what has been simulated stays so. A bot waits until the player is there.</summary>
    void UpdateTime()
    {
        if (isLocal || match is not { MatchWithBot: false })
            return;
        double time = clock.hasAnswer ? clock.GetTime(Engine.current.time.unscaledNow) : BattleHost.current!.matchTime;
        isAheadOfServer = clock.hasAnswer && world.GetTime() - time > usualLead;
        world.SetTimeSinceStart(Math.Max(time, world.GetTime()));
    }

    static double ToSeconds(Timestamp time) => time.Seconds + time.Nanos * 1e-9;

    void CancelOnBattleSessionDied() => ctsBattleSessionDied?.Cancel();

    void Disconnect()
    {
        ctsBattleSessionDied?.Cancel();
        peerLink?.Dispose();
        if (battleSession is not { } session)
            return;
        session.onPlayerConnectionChange -= OnPlayerConnectionChange;
        session.onPongReceived -= OnPongReceived;
        session.onSessionDied -= CancelOnBattleSessionDied;
        session.onFinishMatchReceived -= FinishMatch;
        session.Dispose();
    }
}
