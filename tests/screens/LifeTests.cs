using Hollin.Screens.Testing;

namespace Hollin.Screens.Tests;

public sealed class LifeTests : IDisposable
{
    readonly ScreenTester test = new();
    readonly List<string> log = [];

    public void Dispose() => test.Dispose();

    [Fact]
    public void HooksComeInTheirOrder()
    {
        test.Screens.Happened += (part, what) => log.Add($"{part} {what}");
        var screen = test.Open<Outer>();
        screen.Hide();
        test.Run(1);
        string[] expected =
        [
            "Inner OnInitialize", "Outer OnInitialize",
            "Inner OnShowBegin", "Outer OnShowBegin", "Outer OnFocusTook", "Inner OnLayoutReady", "Outer OnLayoutReady",
            "Inner OnShowEnd", "Outer OnShowEnd",
            "Outer OnFocusLost", "Outer OnHideBegin", "Inner OnHideBegin", "Outer OnHideEnd", "Inner OnHideEnd",
            "Outer OnDeInitialize", "Inner OnDeInitialize",
        ];
        Assert.Equal(expected, log);
    }

    sealed class Outer : Screen
    {
        public Outer() => Add(new Inner());
    }

    sealed class Inner : Part;
}
