using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A perk on its banner, in the colour of its rarity.</summary>
public sealed class PerkFlagComponent : Part
{
    // All coordinates are for this width.
    const float drawnWidth = 100;

    static readonly VectorPath cloth = new VectorPath().MoveTo(6, 0).LineTo(94, 0).LineTo(94, 118).LineTo(50, 100).LineTo(6, 118).Close();
    static readonly Rect all = new(0, 0, drawnWidth, 125),
        pole = new(-3, -5, 106, 12);

    PerkLook? perk;

    public PerkFlagComponent(float width = 72) => (Width, Height) = (width, width * 1.25f);

    /// <summary>Adds a glow.</summary>
    public bool IsGlowing
    {
        get;
        set
        {
            field = value;
            Repaint();
        }
    }

    /// <summary>Ignores unknown perks.</summary>
    public void SetInfo(int perkId)
    {
        if (PerkLook.Find(perkId) is not { } found)
            return;
        perk = found;
        Repaint();
    }

    protected override float Outset => Size.x * 0.3f;

    protected override void OnPaint(IPainter painter)
    {
        base.OnPaint(painter);
        if (perk == null)
            return;
        painter.Save();
        painter.Transform(new float2(Size.x / drawnWidth, Size.x / drawnWidth), 0, float2.zero);
        if (IsGlowing)
            painter.Shadow(new Rect(6, 0, 88, 112), 14, Theme.Amber.WithAlpha(0.9f), 20);
        painter.Outline(cloth, Theme.Ink, 7);
        painter.Fill(cloth, Brush.Down(all, Theme.Lighter(perk.color, 0.18f), Theme.Darker(perk.color, 0.42f)));
        painter.Fill(pole.Inflate(2.5f), Theme.Ink, 8);
        painter.Fill(pole, Brush.Down(pole, Color.Hex("FFD98A"), Color.Hex("B9772A")), 6);
        painter.Icon(perk.icon, new Rect(23, 22, 54, 54), Theme.Bone, 4, Theme.Ink);
        painter.Restore();
    }
}
