using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>A lord's rarity on a badge, with the bonus.</summary>
public sealed class LordTrophyBonusComponent : Part
{
    readonly Label rarityText = new(style: Theme.Heading with { Size = 26 }),
        valueText = new(style: Theme.Value with { Size = 30 });
    Rarity? shown;

    public LordTrophyBonusComponent()
    {
        Arrangement = Arrangement.Row;
        Padding = new Edges(24, 12);
        Gap = 14;
        Align = Place.Left;
        Children = [rarityText, valueText];
    }

    public void SetInfo(Rarity rarity, int value)
    {
        SetInfo(rarity, customName: null, postfix: null);
        valueText.Text = FormattableString.Invariant($"+{value}");
        valueText.IsShown = true;
    }

    /// <param name="customName">Replaces the rarity's name.</param>
    public void SetInfo(Rarity rarity, string? customName, string? postfix)
    {
        string name = customName ?? rarity.ToString();
        rarityText.Text = postfix == null ? name : $"{name} {postfix}";
        valueText.IsShown = false;
        if (shown == rarity)
            return;
        shown = rarity;
        var color = Theme.Rarity[Math.Clamp((int)rarity, 0, Theme.Rarity.Length - 1)];
        rarityText.Color = Theme.Lighter(color, 0.35f);
        Background = new Look(
            (p, area) =>
            {
                p.Fill(area, Theme.Ink, area.height / 2);
                p.Fill(area.Inflate(-3), Brush.Down(area, Theme.Darker(color, 0.3f), Theme.Darker(color, 0.65f)), area.height / 2);
            }
        );
    }
}
