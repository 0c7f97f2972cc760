using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>Everything around a window: it takes presses and never lights up.</summary>
public sealed class OutsideButton : Button
{
    public OutsideButton() => (Style, Width, Height, IsSelectable) = (null, Length.Fill, Length.Fill, false);

    protected override void OnHover(bool isOver)
    {
    }

    protected override void OnPaintOver(IPainter painter)
    {
    }
}
