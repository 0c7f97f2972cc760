using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Explains a part that doesn't have to be pressed. Any press continues.</summary>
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

    /// <summary>Called after the press.</summary>
    public Action? Seen { get; set; }

    protected override bool OnBack()
    {
        GoOn();
        return true;
    }

    // Also presses the part under the pointer.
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
