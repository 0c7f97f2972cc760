using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A price that is crossed out.</summary>
public sealed class StruckLabel(TextStyle style) : Label("", style)
{
    protected override void OnPaintOver(IPainter painter)
    {
        base.OnPaintOver(painter);
        painter.Fill(new Rect(-3, Size.y * 0.52f, Size.x + 6, 3), Theme.Warning, 1.5f);
    }
}
