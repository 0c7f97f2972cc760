using Hollin.Screens;
using Orrery.UI;

namespace Client.Tests;

/// <summary>From the first picture to the main screen, and what can come between.</summary>
public sealed class StartTests
{
    [Fact]
    public void ANewPlayerAgreesAndPlaysAsAGuestAndIsKnownNextTime()
    {
        using var game = new PlayedGame();
        game.UntilSeen("Before you go down");
        game.UntilMainScreen();

        game.Restart();
        game.Until(() => game.player.Screens.Find<MainScreen>() != null, "The main screen");
        Assert.Equal(1, game.faults.CountOf("login_guest"));
        Assert.Empty(game.errors);
    }
}
