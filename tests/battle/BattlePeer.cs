using Cindermoor.Interop;
using Hollin;
using Loam.ECS;
using Orrery.Gameplay;
using NetworkModule = Orrery.Gameplay.NetworkModule;

namespace Orrery.Testing;

/// <summary>One player's client in a match, without drawing. The test acts as the server and the other player.</summary>
sealed class BattlePeer : IBattleHost, IDisposable
{
    public const float tick = 0.033f;

    const double longestLoad = 60;

    readonly Account account;
    readonly IBattleSession line;
    readonly int order;
    readonly Queue<byte[]> direct = new();

    /// <param name="order">The player's number in the match, from 1.</param>
    public BattlePeer(Engine engine, MatchInfo match, int order, IBattleSession line)
    {
        (this.line, this.order) = (line, order);
        account = new Account(BattleHost.account, match.Players[order - 1].Profile);
        TakeOver();
        World? made = null;
        WorldUtilities.CreateWorld(ref made, tick);
        world = made;
        OrreryInitializer.BuildWorld(world, new OrreryInitializer());
        // Each client needs its own features.
        engine.assets.Release(typeof(BattleFeatures));
        var response = new MatchmakeResponse { Status = MatchmakingStatus.Complete, Match = match };
        world.GetState<OrreryState>().matchingParameters = response;
        world.Load(() => world.SaveResetState<OrreryState>());
        for (var waited = System.Diagnostics.Stopwatch.StartNew(); !world.IsLoaded(); Thread.Sleep(1))
        {
            if (world.loadingError != null || waited.Elapsed.TotalSeconds > longestLoad)
                throw new BattleLoadException("The match did not load.", world.loadingError);
            engine.RunFrame(0f);
        }
        connecting = network.Connect(response, isLocal: false, 0f, 0f);
    }

    public World world { get; }
    public NetworkModule network => world.GetModule<NetworkModule>()!;

    /// <summary>Whether the match can be entered.</summary>
    public Task<NetworkModule.ConnectStatus> connecting { get; }

    /// <summary>The client's match time before the server's first answer.</summary>
    public double matchTime { get; set; }

    public BattleType type => BattleType.Matchmaking;
    public long replayDurationInTicks => 0;
    public bool wantsStatistics => false;

    /// <summary>Makes this client the current one for global state.</summary>
    public void TakeOver()
    {
        (BattleHost.current, BattleHost.account) = (this, account);
        if (world != null)
            WorldUtilities.SetWorld(world);
    }

    /// <summary>Delivers a packet directly from the other player.</summary>
    public void DeliverDirectly(byte[] packet) => direct.Enqueue(packet);

    public void Frame()
    {
        TakeOver();
        world.PreUpdate(tick);
        world.Update(tick);
        world.LateUpdate(tick);
    }

    public void Dispose()
    {
        TakeOver();
        World? leaving = world;
        WorldUtilities.ReleaseWorld(ref leaving);
        (BattleHost.current, BattleHost.account) = (null, account.rules);
    }

    public DivisionLimits? GetDivisionLimits(int division) => account.GetDivisionLimits(division);

    public IBattleSession OpenSession(MatchmakeResponse match) => line;

    public IPeerLink? CreatePeerLink(ITransporter server) => new DirectLink(server, direct, 3 - order);

    public void Restart(int mapId, string customMap) { }

    public void ReportStatistics(BattleStatistics statistics) { }

    public void ShowMessage(Tick tick, string text, float seconds) { }

    public void HideMessages(Tick tick) { }

    public void UnlockScreens() { }

    public void SendAnalytics(string eventName, double seconds, string parameter, string value) { }

    public void CompleteTutorial() { }

    sealed class DirectLink(ITransporter server, Queue<byte[]> direct, int other) : IPeerLink
    {
        public int sender { get; private set; }
        public bool isGuarded => sender == Loam.ECS.NetworkModuleBase.SERVER;
        public bool isDirect => true;
        public double latency => 0.0;

        public Task Connect(float seconds) => Task.CompletedTask;

        public bool IsConnected() => true;

        public void Send(byte[] bytes) => server.Send(bytes);

        public void SendSystem(byte[] bytes) => server.SendSystem(bytes);

        public byte[]? Receive()
        {
            sender = other;
            if (direct.TryDequeue(out byte[]? packet))
                return packet;
            sender = server.sender;
            return server.Receive();
        }

        public void Dispose() { }
    }

    /// <summary>Another account with the same rules.</summary>
    public sealed class Account(IBattleAccount rules, UserProfile.Types.Base profile) : IBattleAccount
    {
        public readonly IBattleAccount rules = rules is Account other ? other.rules : rules;

        public UserProfile.Types.Base profile { get; } = profile;
        public IReadOnlyList<MatchPlayerUnit> deck => rules.deck;
        public int avatarCount => rules.avatarCount;

        public bool IsType(int unitId, Cindermoor.Interop.UnitType kind) => rules.IsType(unitId, kind);

        public int GetTier(int unitId) => rules.GetTier(unitId);

        public DivisionLimits? GetDivisionLimits(int division) => rules.GetDivisionLimits(division);

        public int GetPerksMaxCount(Rarity rarity) => rules.GetPerksMaxCount(rarity);

        public int GetMaxLevel(Rarity rarity) => rules.GetMaxLevel(rarity);
    }
}
