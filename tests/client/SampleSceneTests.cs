using Hollin.Screens;
using Orrery.UI;

namespace Client.Tests;

public sealed class SampleSceneTests
{
    [Fact]
    public void EveryScreenOpensAloneWithoutAnError()
    {
        using var game = new PlayedGame(SampleScenes.player);
        game.UntilMainScreen();
        var main = game.player.Screens.Find<MainScreen>();
        foreach (string scene in SampleScenes.names.Where(static name => name != "main"))
        {
            SampleScenes.Open(scene);
            game.Until(() => game.player.Screens.Focused is { State: PartState.Shown } shown && shown != main, scene);
            game.Run(0.3f);
            Assert.True(game.errors.Count == 0, $"{scene}: {string.Join('\n', game.errors)}");
            if (game.player.Screens.Find<MainScreen>() == null)
            {
                // It wants the whole window, without a battle behind it.
                RootScreen.ShowAfterBattle();
                game.UntilMainScreen();
                main = game.player.Screens.Find<MainScreen>();
                continue;
            }
            game.player.Screens.Focused!.Hide();
            game.Until(() => game.player.Screens.Focused == main, $"The end of {scene}");
        }
    }
}
