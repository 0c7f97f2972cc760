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
            game.Until(() => SampleScenes.IsThere(scene, main) && game.player.Screens.Focused is null or { State: PartState.Shown }, scene);
            game.Run(0.3f);
            Assert.True(game.errors.Count == 0, $"{scene}: {string.Join('\n', game.errors)}");
            if (game.player.Screens.Find<MainScreen>() == null)
            {
                SampleScenes.GoHome();
                game.UntilMainScreen();
                main = game.player.Screens.Find<MainScreen>();
                continue;
            }
            game.player.Screens.Focused!.Hide();
            game.Until(() => game.player.Screens.Focused == main, $"The end of {scene}");
        }
    }
}
