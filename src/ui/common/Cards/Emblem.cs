using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A side's emblem: its colour and its icon.</summary>
public sealed class Emblem : Part
{
    public Emblem(int side = 0, float size = 82)
    {
        Side = side;
        (Width, Height) = (size, size);
    }

    /// <summary>1 to 8; 0 for none.</summary>
    public int Side
    {
        get;
        set
        {
            field = math.clamp(value, 0, Theme.Side.Length - 1);
            Repaint();
        }
    }

    protected override float Outset => 4;

    protected override void OnPaint(IPainter painter) => Paint(painter, Area, Theme.SideIcon[Side], Theme.Side[Side], Theme.Bone);

    /// <summary>An icon on a disc, with a line inside the rim.</summary>
    public static void Paint(IPainter painter, Rect area, string icon, Color color, Color frame)
    {
        float r = area.width / 2;
        painter.Fill(area.Inflate(r * 0.09f), Theme.Ink, r * 1.09f);
        painter.Fill(area, Brush.Down(area, Theme.Lighter(color, 0.28f), Theme.Darker(color, 0.25f)), r);
        painter.Outline(area.Inflate(-r * 0.1f), frame.WithAlpha(0.9f), r * 0.1f, r * 0.9f);
        // Dark icons on light colours.
        bool isLight = color.r * 0.3f + color.g * 0.59f + color.b * 0.11f > 0.55f;
        painter.Icon(icon, area.Inflate(-r * 0.37f), isLight ? Color.Hex("20202E") : Theme.Bone);
    }
}
