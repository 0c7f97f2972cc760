namespace Hollin.Screens;

/// <summary>The text that appears when the mouse rests on something.</summary>
sealed class TipScreen : Screen
{
    const float maxTipHeight = 240;

    readonly Label label = new(style: Theme.Body with { Size = 22 }) { MaxWidth = 560 };
    readonly Part bubble;
    Rect subject;

    public TipScreen()
    {
        Level = ScreenLevel.Hint;
        TakesFocus = false;
        LetsPointerThrough = true;
        Transition = new Transition(Theme.CardTime);
        Add(
            bubble = new Part
            {
                Background = Theme.Tile,
                Padding = new Edges(20, 12),
                Children = [label],
            }
        );
    }

    public void OnParametersPass(Part about) => (label.Text, subject) = (about.Tip, about.ScreenBounds);

    // Below the mouse. At the bottom of the window it lies above the part instead, so that it hides nothing next to it.
    protected override void OnLayoutReady()
    {
        var stack = ScreenStack.current;
        var at = Engine.current.input.mousePosition / stack.PixelsPerUnit;
        float x = math.clamp(at.x - bubble.Size.x / 2, 10, math.max(10, stack.CanvasSize.x - bubble.Size.x - 10));
        // Above a tall part it would be too far from the mouse.
        var thing = subject.height < maxTipHeight ? subject : new Rect(at.x, at.y, 0, 0);
        bool fits = math.max(at.y + 40, thing.yMax) + bubble.Size.y < stack.CanvasSize.y;
        bubble.Offset = new float2(x, fits ? at.y + 36 : thing.y - bubble.Size.y - 16);
    }
}
