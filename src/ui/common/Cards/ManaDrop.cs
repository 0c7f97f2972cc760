using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A drop with an amount of mana: a price, or what is available.</summary>
public sealed class ManaDrop : Part
{
    static readonly TextStyle style = new()
    {
        Weight = 900,
        Size = 1.32f,
        Outline = 0.26f,
        OutlineColor = Color.Hex("073237"),
    };

    // The round part has a radius of 1 around the origin.
    static readonly VectorPath drop = new VectorPath()
        .MoveTo(0, -1.38f)
        .CurveTo(0.35f, -0.85f, 1.02f, -0.35f, 1, 0.15f)
        .ArcTo(new Rect(-1, -0.85f, 2, 2), 0, 180)
        .CurveTo(-1.02f, -0.35f, -0.35f, -0.85f, 0, -1.38f)
        .Close();

    public ManaDrop(float radius = 38) => (Width, Height) = (radius * 2, radius * 2.6f);

    public Caption Text
    {
        get;
        set
        {
            field = value;
            Repaint();
        }
    }

    /// <summary>False makes it red.</summary>
    public bool IsEnough
    {
        get;
        set
        {
            field = value;
            Repaint();
        }
    } = true;

    protected override float Outset => Size.x * 0.12f;

    protected override void OnPaint(IPainter painter) => Paint(painter, new float2(Size.x / 2, Size.y * 0.55f), Size.x / 2, Text, IsEnough);

    /// <summary>Paints it in another picture.</summary>
    public static void Paint(IPainter painter, float2 center, float radius, string text, bool isEnough)
    {
        painter.Save();
        painter.Move(center);
        painter.Transform(new float2(radius, radius), 0, float2.zero);
        painter.Outline(drop, Theme.Ink, 0.34f);
        painter.Fill(drop, Brush.Down(new Rect(0, -1, 1, 2), Color.Hex(isEnough ? "8FF2E4" : "FF9C8C"), Color.Hex(isEnough ? "1C9C97" : "C23A2C")));
        painter.Fill(new Rect(-0.58f, -0.4f, 0.32f, 0.6f), Color.white.WithAlpha(0.47f), 0.16f);
        painter.Restore();
        if (text.Length == 0)
            return;
        var sized = style with { Size = style.Size * radius, Outline = style.Outline * radius };
        var block = new TextBlock(Engine.current.painting, text, sized);
        block.Paint(painter, center + new float2(0, radius * 0.1f) - block.Size * 0.5f, sized);
    }
}
