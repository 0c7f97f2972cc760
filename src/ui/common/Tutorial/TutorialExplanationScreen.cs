using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Shows something that is only to be looked at. The next press, wherever it falls, goes on.</summary>
public sealed class TutorialExplanationScreen : TutorialHighlightScreen
{
    public TutorialExplanationScreen()
    {
        (TakesFocus, LetsPointerThrough) = (true, false);
        Add(
            new Button
            {
                Style = null,
                Width = Length.Fill,
                Height = Length.Fill,
                Radius = 0,
                Pressed = GoOn,
            }
        );
    }

    /// <summary>Runs when the player has seen it.</summary>
    public Action? Seen { get; set; }

    protected override bool OnBack()
    {
        GoOn();
        return true;
    }

    void GoOn() => Hide(completed: Seen);
}
