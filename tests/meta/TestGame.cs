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
        string server = Figures.OnServer(AskServer());
        WaitUntil(() => Figures.Shown() == server);
        Assert.Equal(server, Figures.Shown());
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

    /// <summary>Plays as a guest without asking.</summary>
    sealed class LoginScreen : Screen, ILoginSelector
    {
        public void SetData(Net.Identity identity, TaskCompletionSource<Net.LoginAuthToken> tokenPromise) => Login(identity, tokenPromise).Forget();

        public void ShowRefused() { }

        static async Task Login(Net.Identity identity, TaskCompletionSource<Net.LoginAuthToken> promise) =>
            promise.SetResult(new Net.LoginAuthToken(await identity.GameLoginAsGuest() ?? "", Net.LoginType.Guest));
    }
}
