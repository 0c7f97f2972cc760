using Hollin.Screens.Testing;

namespace Hollin.Screens.Tests;

public sealed class TutorialTests : IDisposable
{
    readonly ScreenTester test = new();
    readonly TutorialSystem tutorial;
    readonly List<string> log = [];

    public TutorialTests() => tutorial = new TutorialSystem(test.Screens);

    public void Dispose()
    {
        tutorial.Dispose();
        test.Dispose();
    }

    /// <summary>Conditions are + and -, actions letters; S stops.</summary>
    [Theory]
    [InlineData("", "ab", "ab")]
    [InlineData("++", "ab", "ab")]
    [InlineData("+-", "ab", "")]
    [InlineData("", "aSb", "a")]
    public void StepRunsWhenAllConditionsHold(string conditions, string actions, string done)
    {
        tutorial.Add(
            new TutorialStep
            {
                screen = nameof(Shop),
                trigger = WindowEvent.OnShowBegin,
                conditions = [.. conditions.Select(static c => new Fixed { Holds = c == '+' })],
                actions = [.. actions.Select(c => c == 'S' ? (TutorialAction)new StopTutorial() : new Note { Log = log, Text = $"{c}" })],
            }
        );
        test.Screens.Show<Other>();
        Assert.Empty(log);
        test.Screens.Show<Shop>();
        Assert.Equal(done, string.Concat(log));
    }

    [Fact]
    public void StepsAreReadFromFiles()
    {
        string folder = Directory.CreateTempSubdirectory().FullName;
        Directory.CreateDirectory(Path.Combine(folder, "tutorial"));
        File.WriteAllText(
            Path.Combine(folder, "tutorial", "first.json"),
            """
            { "screen": "Shop", "trigger": "OnFocusTook", "conditions": [{ "type": "IsScreenOpen", "screen": "Other", "isOpen": false }], "actions": [{ "type": "ShowScreen", "screen": "Other" }] }
            """
        );
        var assets = new Assets(folder);
        TutorialSystem.Register(assets);
        test.Screens.Register<Other>();
        tutorial.Add(assets.Load<TutorialStep>("first", this));
        test.Screens.Show<Shop>();
        Assert.IsType<Other>(test.Screens.Focused);
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void NoStepStartsBelowAScreenThatHasJustOpened()
    {
        tutorial.Add(
            new TutorialStep
            {
                screen = nameof(Hall),
                trigger = WindowEvent.OnFocusTook,
                conditions = [],
                actions = [new Note { Log = log, Text = "a" }],
            }
        );
        test.Screens.Show<Hall>();
        Assert.Empty(log);
        test.Screens.Find<Other>()!.Hide(immediately: true);
        Assert.Equal(["a"], log);
    }

    [Theory]
    [InlineData(Comparison.EqualsTo, false, true, false)]
    [InlineData(Comparison.NotEqualsTo, true, false, true)]
    [InlineData(Comparison.LessThan, true, false, false)]
    [InlineData(Comparison.GreaterThan, false, false, true)]
    [InlineData(Comparison.LessOrEqualsThan, true, true, false)]
    [InlineData(Comparison.GreaterOrEqualsThan, false, true, true)]
    public void TheRuntimeValueIsTheLeftOperand(Comparison comparison, bool four, bool five, bool six) =>
        Assert.Equal((four, five, six), (comparison.Holds(4, 5), comparison.Holds(5, 5), comparison.Holds(6, 5)));

    sealed class Shop : Screen;

    sealed class Other : Screen;

    sealed class Hall : Screen
    {
        bool hasCelebrated;

        protected override void OnFocusTook()
        {
            if (!hasCelebrated)
                ScreenStack.current.Show<Other>();
            hasCelebrated = true;
        }
    }

    sealed class Fixed : TutorialCondition
    {
        public bool Holds { get; init; }

        public override bool IsValid(in TutorialContext context) => Holds;
    }

    sealed class Note : TutorialAction
    {
        public required List<string> Log { get; init; }
        public required string Text { get; init; }

        public override TutorialResult Execute(in TutorialContext context)
        {
            Log.Add(Text);
            return TutorialResult.Continue;
        }
    }
}
