using Backend;
using Orrery;
using Orrery.Meta;
using Orrery.UI;

namespace Client.Tests;

/// <summary>Whoever runs a server can write down all that it is told.</summary>
public sealed class ForeignServerTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("foreign-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void NoServerLearnsWhatOpensThePlayersAccountOnAnother()
    {
        using var game = new PlayedGame();
        var (known, stranger) = (game.Wait(Serve("known")), game.Wait(Serve("stranger")));
        using var ear = new ListeningPort(stranger.Address.Port);
        game.UntilMainScreen();
        var own = WhoIsThere();
        Metagame.profile.localStorage.SetString("seen", "at home");

        // Games used to tell everybody the device's own id.
        string device = game.player.Engine.program.deviceId;
        using (game.Wait(OtherClient.Login(known.Address, "somebody")))
        using (game.Wait(OtherClient.Login(known.Address, device)))
            PlayOn(game, known.Address);
        game.UntilMainScreen();
        var old = WhoIsThere();
        Assert.Equal(2, old.Id);

        PlayOn(game, ear.address);
        game.UntilMainScreen();
        // The first player there has his number, and is somebody else.
        Assert.Equal(own.Id, WhoIsThere().Id);
        Assert.False(Metagame.profile.localStorage.HasKey("seen"));
        Assert.Contains("deviceId", ear.heard);
        Assert.All([device, own.Login, old.Login], secret => Assert.DoesNotContain(secret, ear.heard));

        // Where he has been, he is known without a question.
        foreach (var (server, player) in new[] { (known.Address, old), (null, own) })
        {
            PlayOn(game, server);
            game.Until(() => game.player.Screens.Find<MainScreen>() != null, "The main screen");
            Assert.Equal(player, WhoIsThere());
        }
        var end = Task.WhenAll(known.DisposeAsync().AsTask(), stranger.DisposeAsync().AsTask());
        game.Until(() => end.IsCompleted, "The servers' end");
    }

    static void PlayOn(PlayedGame game, Uri? server)
    {
        game.foreignServer = server;
        game.Restart();
    }

    static (long Id, string Login) WhoIsThere() => (Metagame.profile.data.Value!.Base.Id, Session.current.identity!.GetCurrentSessionAuthToken());

    Task<LocalBackend> Serve(string name) =>
        LocalBackend.StartAsync(
            new LocalBackendOptions
            {
                ContentFolder = Path.Combine(Hollin.Engine.current.assets.folder, "backend"),
                DataFolder = Path.Combine(folder, name),
                NewPlayer = "practised-player",
            }
        );
}
