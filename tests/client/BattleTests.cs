using Hollin.Screens;
using Orrery;
using Orrery.UI;

namespace Client.Tests;

public sealed class BattleTests : IDisposable
{
    readonly PlayedGame game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void ABattleHasTheScreenForItselfAndLeadsHome()
    {
        game.UntilMainScreen();
        for (int i = 0; i < 2; i++)
        {
            game.player.Press("Battle");
            game.Until(() => game.player.Screens.Find<HUDScreen>() is { State: PartState.Shown }, "The hand");
            Assert.Null(game.player.Screens.Find<MainScreen>());
            Assert.Null(game.player.Screens.Find<LoaderScreen>());
            // The way out opens with the battle.
            var exit = game.player.Screens.Find<OverlayScreen>()!.Find<Button>()!;
            game.Until(() => game.player.Screens.PartAt(exit.ScreenBounds.center)?.IsIn(exit) == true, "The way out");
            game.player.Press(exit);
            game.UntilSeen("Leave the battle?");
            game.player.Press("Confirm");
            game.UntilSeen("Defeat");
            game.Until(() => game.player.Screens.Focused is FinishMatchScreen { State: PartState.Shown }, "The result");
            game.player.Press("Continue");
            game.UntilMainScreen();
            Assert.Equal(BattleType.MainHub, Battle.current?.parameters.type);
        }
        Assert.Empty(game.errors);
    }
}
