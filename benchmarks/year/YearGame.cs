using Backend;
using Client;
using Hollin;
using Hollin.Screens;
using Hollin.Testing;
using Orrery.App;
using Orrery.Meta;
using Orrery.Meta.Tests;

namespace Orrery.Benchmarks.Year;

/// <summary>The game of the player, without a window, and its server. Their time stands still until <see cref="Advance"/>.</summary>
sealed class YearGame : IDisposable
{
    readonly PassingFolder folder = new();
    readonly HeldClock clock = new();
    readonly Engine engine = new();
    readonly ScreenStack screens;
    readonly LocalBackend server;

    public YearGame()
    {
        engine.time.utcNow = clock.GetUtcNow();
        engine.data.folder = folder.path;
        screens = new ScreenStack(engine);
        screens.Register<LoginScreen>();
        AppFiles.Register(engine.assets);
        MetaFiles.Register(engine.assets);
        server = Run(
            LocalBackend.StartAsync(
                new LocalBackendOptions
                {
                    ContentFolder = Path.Combine(engine.assets.folder, "backend"),
                    DataFolder = Path.Combine(folder.path, "server"),
                    Clock = clock,
                },
                routes => Services = routes.ServiceProvider,
                default
            )
        );
        Net.Settings.UseServer(() => Task.FromResult(server.Address), isOwn: true);
        BootloadableMeta.hub = Metagame.bootloadable;
        Exception? failure = null;
        Run(Bootloader.Load(onComplete: null, onProgress: null, onError: fault => failure = fault));
        if (failure is not null)
            throw new InvalidOperationException("The game has not started.", failure);
    }

    /// <summary>The server's own.</summary>
    public IServiceProvider Services { get; private set; } = null!;

    public T Run<T>(Task<T> task) => engine.RunUntil(task, frameSeconds: 0, realSecondsAtMost: 300);

    public void Run(Task task) => engine.RunUntil(task, frameSeconds: 0, realSecondsAtMost: 300);

    public void Advance(TimeSpan by)
    {
        clock.Advance(by);
        engine.RunFrame((float)by.TotalSeconds);
    }

    /// <summary>Waits until the player sees what the server has.</summary>
    /// <returns>What he sees wrongly, or null.</returns>
    public string? FindDifference()
    {
        const int patienceFrames = 2000;
        string has = "",
            shown = "";
        for (int frame = 0; frame < patienceFrames; frame++)
        {
            Run(CallsThrottle.UntilAnswered());
            // Whatever changes the server tells.
            if (frame % 100 == 0)
                has = AskServer();
            shown = $"{Figures.Shown()}\n{Metagame.tokens.wallet.cmToken.Value}";
            if (has == shown)
                return null;
            Advance(TimeSpan.FromMilliseconds(20));
            Thread.Sleep(1);
        }
        var (right, wrong) = (has.Split('\n'), shown.Split('\n'));
        return $"has {string.Join(" ", right.Except(wrong))}, shows {string.Join(" ", wrong.Except(right))}";
    }

    string AskServer()
    {
        var calls = Net.Session.current.services;
        return $"{Figures.OnServer(Run(calls.bulkData.GetAllAsync(Net.Empty).ResponseAsync))}\n{Run(calls.token.GetTokensAsync(Net.Empty).ResponseAsync).Tokens[0]}";
    }

    public void Dispose()
    {
        if (Bootloader.isLoaded)
            Run(Bootloader.Unload());
        Net.Session.current.Dispose();
        Run(server.DisposeAsync().AsTask());
        screens.Dispose();
        engine.Dispose();
        folder.Dispose();
    }

    /// <summary>Plays as a guest without asking.</summary>
    sealed class LoginScreen : Screen, ILoginSelector
    {
        public void SetData(Net.Identity identity, TaskCompletionSource<Net.LoginAuthToken> promise) => Login(identity, promise).Forget();

        public void ShowRefused() { }

        static async Task Login(Net.Identity identity, TaskCompletionSource<Net.LoginAuthToken> promise) =>
            promise.SetResult(new Net.LoginAuthToken(await identity.GameLoginAsGuest() ?? "", Net.LoginType.Guest));
    }
}
