namespace Hollin.Screens;

/// <summary>The words beside the mouse when it rests on something.</summary>
sealed class TipScreen : Screen
{
    readonly Label label = new(style: Theme.Body with { Size = 22 }) { MaxWidth = 560 };
    readonly Part bubble;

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

    public void OnParametersPass(Part about) => label.Text = about.Tip;

    // Below the mouse, or above it at the window's foot.
    protected override void OnLayoutReady()
    {
        var stack = ScreenStack.current;
        var at = Engine.current.input.mousePosition / stack.PixelsPerUnit;
        float x = math.clamp(at.x - bubble.Size.x / 2, 10, math.max(10, stack.CanvasSize.x - bubble.Size.x - 10));
        bool fits = at.y + 40 + bubble.Size.y < stack.CanvasSize.y;
        bubble.Offset = new float2(x, fits ? at.y + 36 : at.y - bubble.Size.y - 16);
    }
}
