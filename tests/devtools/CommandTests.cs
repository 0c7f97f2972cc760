using Hollin;
using Hollin.Screens;

namespace Orrery.Console.Tests;

public sealed class CommandTests
{
    [Fact]
    public void TheFrameRateStaysOnOverScenesAndStarts()
    {
        using var game = new TestGame();
        var scenes = game.engine.scenes;
        using (var console = game.OpenConsole())
        {
            Assert.Null(scenes.FindFirst<FPSCounter>());
            Assert.True(console.Run("fps on"));
            game.Open("empty");
            Assert.NotNull(scenes.FindFirst<FPSCounter>());
            Assert.Equal(["FPS/Off"], console.Commands.Where(static c => c.LinkPath.StartsWith("FPS", StringComparison.Ordinal) && c.IsLinkEnabled).Select(static c => c.LinkPath));
        }
        scenes.DestroyAll();

        using var next = game.OpenConsole();
        Assert.True(next.Run("fps off"));
        game.engine.RunFrame(0.1f);
        Assert.Null(scenes.FindFirst<FPSCounter>());
    }

    [Fact]
    public void AnExceptionOnAnyThreadMarksTheScreen()
    {
        using var game = new TestGame();
        using var console = game.OpenConsole();
        var mark = game.engine.scenes.FindFirst<ErrorConsoleShowIndicator>()!;
        Log.Error("No exception.");
        Assert.False(mark.show);
        var worker = new Thread(static () => Log.Exception(new InvalidOperationException("expected by the test")));
        worker.Start();
        worker.Join();
        Assert.True(mark.show);
        LoggedErrors.Take();
    }
}
