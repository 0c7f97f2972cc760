using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The area around a window: takes presses without a highlight.</summary>
public sealed class OutsideButton : Button
{
    public OutsideButton()
    {
        Style = null;
        Width = Length.Fill;
        Height = Length.Fill;
        IsSelectable = false;
    }

    protected override void OnHover(bool isOver) { }

    protected override void OnPaintOver(IPainter painter) { }
}
