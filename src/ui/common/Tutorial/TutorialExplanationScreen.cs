using Hollin;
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
                Pressed = OnPressed,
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

    // Whoever presses what is shown to him means it.
    void OnPressed()
    {
        var stack = ScreenStack.current;
        var at = Engine.current.input.mousePosition / stack.PixelsPerUnit;
        GoOn();
        if (!Hole.Contains(at))
            return;
        var part = stack.PartAt(at);
        while (part is not (null or Pressable))
            part = part.Parent;
        (part as Pressable)?.Press();
    }

    void GoOn() => Hide(completed: Seen);
}
