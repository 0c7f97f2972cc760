using Hollin;
using Loam.ECS;

namespace Orrery.Tests;

/// <summary>A local battle without a window, run frame by frame.</summary>
sealed class TestBattle : IDisposable
{
    public const float tick = 0.033f;

    static readonly TimeSpan patience = TimeSpan.FromSeconds(60);

    readonly Engine engine = new();

    TestBattle(int mapId)
    {
        BattleAssets.Register(engine.assets);
        BattleScenes.Register(engine.scenes);
        Battle.onFailed += Fail;
        Battle.CreateAndLoad(BattleParameters.Default with { type = BattleType.Custom, selectedMapIds = [mapId] });
    }

    public World world => Worlds.current;
    public OrreryState state => world.GetState<OrreryState>();

    /// <summary>What the player was told when the battle could not load.</summary>
    public string? failure { get; private set; }

    /// <summary>Returns when the game has started, or the load has failed.</summary>
    public static TestBattle Start(int mapId = 1)
    {
        var battle = new TestBattle(mapId);
        var waited = System.Diagnostics.Stopwatch.StartNew();
        while (battle.failure == null && !(Battle.current?.state == Battle.State.Loaded && battle.state.gameIsStarted))
        {
            Assert.True(waited.Elapsed < patience, "The battle did not start.");
            battle.engine.RunFrame(tick);
            // Content is read in the background, while frames without a window take no time.
            Thread.Sleep(1);
        }
        return battle;
    }

    public void Run(int frames)
    {
        for (int i = 0; i < frames; i++)
            engine.RunFrame(tick);
    }

    public void Dispose()
    {
        Battle.onFailed -= Fail;
        engine.Dispose();
    }

    void Fail(string text) => failure = text;
}
