namespace Hollin.Screens;

/// <summary>One step of a tutorial, authored under <c>content/tutorial/</c>: when something happens on a screen, and all conditions hold, do this.</summary>
public sealed class TutorialStep : ConfigAsset
{
    /// <summary>Name of the screen's kind; empty for a step that only other steps start.</summary>
    public string screen = "";

    /// <summary>What has to happen to the screen.</summary>
    public WindowEvent trigger = WindowEvent.OnShowEnd;

    /// <summary>All of them must hold.</summary>
    public TutorialCondition[] conditions = [];

    /// <summary>Done in their order, until one of them stops.</summary>
    public TutorialAction[] actions = [];
}

/// <param name="screen">Where the step runs.</param>
/// <param name="system">Starts further steps.</param>
/// <param name="screenEvent">What started the step.</param>
public readonly record struct TutorialContext(Screen screen, TutorialSystem system, WindowEvent screenEvent);

public enum TutorialResult
{
    Continue,
    Stop,
}

/// <summary>Something that a step does.</summary>
public abstract class TutorialAction
{
    public abstract TutorialResult Execute(in TutorialContext context);
}

/// <summary>Something that must be so for a step to run.</summary>
public abstract class TutorialCondition
{
    public abstract bool IsValid(in TutorialContext context);
}

/// <summary>How a value of the running game compares with an authored one.</summary>
public enum Comparison
{
    EqualsTo,
    NotEqualsTo,
    LessThan,
    GreaterThan,
    LessOrEqualsThan,
    GreaterOrEqualsThan,
}

public static class ComparisonExtensions
{
    /// <param name="runtime">Stands on the left.</param>
    public static bool Holds(this Comparison comparison, int runtime, int authored) =>
        comparison switch
        {
            Comparison.EqualsTo => runtime == authored,
            Comparison.NotEqualsTo => runtime != authored,
            Comparison.LessThan => runtime < authored,
            Comparison.GreaterThan => runtime > authored,
            Comparison.LessOrEqualsThan => runtime <= authored,
            _ => runtime >= authored,
        };
}
