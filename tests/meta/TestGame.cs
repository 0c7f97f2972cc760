using Backend;
using Hollin.Screens;
using Orrery.App;

namespace Orrery.Meta.Tests;

/// <summary>
/// The game without a window, with a new guest on the game's own backend. Time stands still on both sides until
/// <see cref="Advance"/>.
/// </summary>
sealed class TestGame : IDisposable
{
    readonly HeldClock clock = new();
    readonly string folder = Directory.CreateTempSubdirectory("meta-").FullName;
    readonly ScreenStack stack;
    readonly LocalBackend backend;

    /// <param name="load">False leaves the game's start to the test.</param>
    public TestGame(bool load = true)
    {
        engine.time.utcNow = clock.GetUtcNow();
        stack = new ScreenStack(engine);
        stack.Register<LoginScreen>();
        AppFiles.Register(engine.assets);
        MetaFiles.Register(engine.assets);
        backend = Run(
            LocalBackend.StartAsync(
                new LocalBackendOptions
                {
                    ContentFolder = Path.Combine(engine.assets.folder, "backend"),
                    DataFolder = folder,
                    NewPlayer = "practised-player",
                    Clock = clock,
                    Faults = faults,
                }
            )
        );
        Net.Settings.UseServer(() => Task.FromResult(backend.Address), isOwn: true);
        BootloadableMeta.hub = Metagame.bootloadable;
        if (!load)
            return;
        try
        {
            Assert.Null(Load());
        }
        catch
        {
            // Nobody else disposes of a game that a test has not got.
            Dispose();
            throw;
        }
    }

    public Engine engine { get; } = new();
    public FaultPlan faults { get; } = new();
    public Uri address => backend.Address;

    /// <returns>What the game's start has failed with.</returns>
    public Exception? Load()
    {
        Exception? failure = null;
        Run(Bootloader.Load(onComplete: null, onProgress: null, onError: e => failure = e));
        return failure;
    }

    public void Unload() => Run(Bootloader.Unload());

    /// <summary>Runs frames in which no time passes.</summary>
    public T Run<T>(Task<T> task) => engine.RunUntil(task, frameSeconds: 0, realSecondsAtMost: 120);

    /// <inheritdoc cref="Run{T}(Task{T})"/>
    public void Run(Task task) => engine.RunUntil(task, frameSeconds: 0, realSecondsAtMost: 120);

    /// <summary>Lets time pass on both sides until the condition holds.</summary>
    public bool WaitUntil(Func<bool> condition)
    {
        for (int frame = 0; frame < 4000; frame++)
        {
            if (condition())
                return true;
            Advance(TimeSpan.FromMilliseconds(20));
            Thread.Sleep(5);
        }
        return false;
    }

    public void Advance(TimeSpan by)
    {
        clock.Advance(by);
        engine.RunFrame((float)by.TotalSeconds);
    }

    /// <inheritdoc cref="LocalBackend.Push"/>
    public void Push(SystemEvent news) => backend.Push(news);

    /// <summary>What the server has, whatever this client believes.</summary>
    public GetAllResponse AskServer() => Run(Net.Session.current.services.bulkData.GetAllAsync(Net.Empty).ResponseAsync);

    /// <summary>Waits until the client shows what the server has.</summary>
    public void AssertShowsWhatTheServerHas()
    {
        string server = Describe(AskServer());
        WaitUntil(() => Describe() == server);
        Assert.Equal(server, Describe());
    }

    public void Dispose()
    {
        if (Bootloader.isLoaded)
            Unload();
        Net.Session.current.Dispose();
        // Failures that nobody hears of any more would count as the next test's.
        Run(CallsThrottle.UntilAnswered());
        Run(backend.DisposeAsync().AsTask());
        Net.Settings.UseServer(null);
        stack.Dispose();
        engine.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    static string Describe(GetAllResponse server) =>
        Describe(
            server.Currencies.Currencies,
            server.Cards.Cards,
            server.Shards.Shards,
            server.Decks.Decks[0],
            server.Skins.Skins,
            server.CurrentQuests.Quests
        );

    static string Describe()
    {
        var (inventory, quests) = (Metagame.inventory, Metagame.quests);
        return Describe(
            [inventory.wallet.gold.Value, inventory.wallet.essence.Value, inventory.wallet.veskShard.Value],
            inventory.cards.Value!.Select(card => card.data),
            inventory.shards.Value!,
            inventory.deck.Value!.data,
            inventory.skins.Value!.Select(skin => skin.data),
            [
                .. new[]
                {
                    quests.trophyRoad.state.Value,
                    quests.battlePass.GetCurrentSeason()?.state.Value,
                    quests.marathon.GetCurrentSeason()?.state.Value,
                    quests.newbiesBoard.state.Value,
                    quests.bountyBoard.GetCurrentSeason()?.state.Value,
                }.OfType<QuestState>(),
            ]
        );
    }

    static string Describe(
        IEnumerable<Currency> currencies,
        IEnumerable<Interop.Card> cards,
        IEnumerable<Shard> shards,
        Interop.Deck deck,
        IEnumerable<Interop.CardSkin> skins,
        IEnumerable<QuestState> quests
    ) =>
        string.Join(
            '\n',
            [
                .. Sorted(currencies),
                .. Sorted(cards),
                .. Sorted(shards.Where(shard => shard.Amount > 0)),
                .. Sorted(deck.Slots),
                .. Sorted(skins),
                .. Sorted(quests),
            ]
        );

    static IEnumerable<string> Sorted<T>(IEnumerable<T> items) => items.Select(item => item!.ToString()!).Order(StringComparer.Ordinal);

    /// <summary>Plays as a guest without asking.</summary>
    sealed class LoginScreen : Screen, ILoginSelector
    {
        public void SetData(Net.Identity identity, TaskCompletionSource<Net.LoginAuthToken> tokenPromise) => Login(identity, tokenPromise).Forget();

        public void ShowRefused() { }

        static async Task Login(Net.Identity identity, TaskCompletionSource<Net.LoginAuthToken> promise) =>
            promise.SetResult(new Net.LoginAuthToken(await identity.GameLoginAsGuest() ?? "", Net.LoginType.Guest));
    }
}
