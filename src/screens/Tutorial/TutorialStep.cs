namespace Hollin.Screens;

/// <summary>
/// A step of the tutorial, defined under <c>content/tutorial/</c>. Its actions run when the event happens on the screen and all conditions are true.
/// </summary>
public sealed class TutorialStep : ConfigAsset
{
    /// <summary>Name of the screen's class. Empty for a step that only other steps start.</summary>
    public string screen = "";

    /// <summary>The event that starts the step.</summary>
    public WindowEvent trigger = WindowEvent.OnShowEnd;

    /// <summary>All of them must be true.</summary>
    public TutorialCondition[] conditions = [];

    /// <summary>Run in this order, until one of them stops the step.</summary>
    public TutorialAction[] actions = [];
}

/// <param name="screen">The screen on which the step runs.</param>
/// <param name="system">Starts further steps.</param>
/// <param name="screenEvent">The event that started the step.</param>
public readonly record struct TutorialContext(Screen screen, TutorialSystem system, WindowEvent screenEvent);

public enum TutorialResult
{
    Continue,
    Stop,
}

/// <summary>An action of a step.</summary>
public abstract class TutorialAction
{
    public abstract TutorialResult Execute(in TutorialContext context);
}

/// <summary>A condition for a step to run.</summary>
public abstract class TutorialCondition
{
    public abstract bool IsValid(in TutorialContext context);
}

/// <summary>Compares a value of the running game with a configured one.</summary>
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
    /// <param name="runtime">The left operand.</param>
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
