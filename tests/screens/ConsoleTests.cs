using Hollin.Screens.Testing;

namespace Hollin.Screens.Tests;

public sealed class ConsoleTests : IDisposable
{
    readonly ScreenTester test = new();
    readonly DeveloperConsole console;
    readonly Sample sample = new();

    public ConsoleTests()
    {
        console = new DeveloperConsole(test.Engine, test.Screens);
        console.Add(sample);
        console.Start();
    }

    public void Dispose()
    {
        console.Dispose();
        test.Dispose();
    }

    [Theory]
    [InlineData("lb rewards 3 4", "rewards 3 4 1")]
    [InlineData("LB r 3 4 5", "rewards 3 4 5")]
    [InlineData("sample say \"two words\" Second", "say two words Second")]
    [InlineData("lb rewards 3", "Usage: lb Rewards <season> <tour> [page=1]")]
    [InlineData("lb rewards 3 x", "\"x\" does not fit tour, which wants a value of type Int32. Usage: lb Rewards <season> <tour> [page=1]")]
    [InlineData("lb say a third", "\"third\" does not fit kind, which wants one of First, Second. Usage: lb Say <text> <kind>")]
    [InlineData("nothing", "There is no command \"nothing\". \"help\" lists them all.")]
    [InlineData("lb rewrads 3 4", "\"lb\" has no command \"rewrads\". Did you mean \"Rewards\"?")]
    [InlineData("lb answer", "42")]
    public void TypedCommandsRunWithTheirArguments(string typed, string lastLine)
    {
        console.Run(typed);
        test.Frame();
        Assert.Equal(lastLine, console.Lines[^1].Text);
    }

    [Fact]
    public void BackquoteOpensTheConsoleAndItsButtonsRunCommands()
    {
        test.PressKeys(Key.Backquote);
        test.Run(0.5f);
        test.Type("clear");
        test.PressKeys(Key.Enter);
        Assert.Empty(console.Lines);
        test.Press("Tools");
        Assert.False(test.Sees("Hidden"));
        Assert.False(test.Find<Button>("Locked").IsInteractable);
        test.Press("Answer");
        test.RunUntil(() => test.Sees("42"));
        test.Type("lb re");
        test.PressKeys(Key.Tab);
        test.Type(" 1 2");
        test.PressKeys(Key.Enter);
        Assert.True(test.Sees("rewards 1 2 1"));
        test.PressKeys(Key.Up);
        Assert.Equal("lb Rewards 1 2", test.Find<TextInput>().Text);
        test.PressKeys(Key.Backquote);
        test.Run(0.5f);
        Assert.Empty(test.Screens.OpenScreens);
    }

    /// <summary>Suggestions appear while typing, and leave less room for lines.</summary>
    [Fact]
    public void TheConsoleScrollsToTheEndOfLongOutput()
    {
        test.PressKeys(Key.Backquote);
        test.Run(0.5f);
        var lines = test.Find<EndlessList<Label>>();
        for (int i = 0; i < 3; i++)
        {
            test.Type("lb tale");
            test.PressKeys(Key.Enter);
            test.Run(0.1f);
            Assert.Equal(lines.Range.y, lines.Position.y, 1f);
            Assert.Contains(lines.Visible, row => row.Key == console.Lines.Count - 1);
        }
        Assert.True(lines.Range.y > 1000);
        // If scrolled up, it stays there.
        lines.MoveTo(float2.zero);
        console.Run("lb tale");
        test.Run(0.1f);
        Assert.Equal(0, lines.Position.y);
    }

    enum Kind
    {
        First,
        Second,
    }

    sealed class Sample : ConsoleModule
    {
        public override string Alias => "lb";

        [ConsoleCommand("Claims rewards", Alias = "r")]
        public void Rewards(int season, int tour, int page = 1) => Console.Print($"rewards {season} {tour} {page}");

        [ConsoleCommand]
        public void Say(string text, Kind kind) => Console.Print($"say {text} {kind}");

        [ConsoleCommand]
        public static string Tale() => string.Join('\n', Enumerable.Repeat("Once the sea had gone out, and nobody knew for how long.", 30));

        [ConsoleCommand, QuickLink("Tools/Answer")]
        public static async Task<int> Answer()
        {
            await Task.Yield();
            return 42;
        }

        [QuickLink("Tools/Hidden", ShownWhen = nameof(Never))]
        public static void Hidden() { }

        [QuickLink("Tools/Locked", EnabledWhen = nameof(Never))]
        public static void Locked() { }

        static bool Never() => false;
    }
}
