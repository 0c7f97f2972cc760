using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;
using Loam.ECS;
using Orrery.Gameplay;
using Card = Orrery.Meta.Card;
using CardSkin = Orrery.Meta.CardSkin;

namespace Orrery.UI;

/// <summary>A unit's name with its rarity, or a skin's.</summary>
public sealed class TitleComponent : Part
{
    readonly Label title,
        rarity;
    readonly Part pearls;
    int pearlCount;

    /// <param name="isLarge">For a screen's upper edge.</param>
    public TitleComponent(bool isLarge = false)
    {
        (Arrangement, Gap, Align) = (Arrangement.Row, 20, Place.Left);
        Children =
        [
            title = new Label(style: isLarge ? Theme.ScreenTitle : Theme.Title) { MaxLines = 1, SmallestScale = 0.7f },
            pearls = new Part { Height = 18, Background = new Look(PaintPearls) },
            rarity = new Label(style: Theme.Heading) { MaxLines = 1 },
        ];
    }

    /// <summary>Also shows the power of fighters with this rarity.</summary>
    public void SetInfo(Card card, DataConfig configHeader)
    {
        var value = card.data.Rarity;
        string text = card.data.Type == Cindermoor.Interop.UnitType.Unit ? Texts.UnitRarity.With(value, RarityPower.Of(value)).ToString() : value.ToString();
        Show(configHeader.Read<UnitCaption>().caption, value, text);
    }

    /// <param name="configHeader">The skin's.</param>
    public void SetInfo(CardSkin skin, DataConfig configHeader) =>
        Show(configHeader.Read<NameLocalized>().nameLocalized, skin.data.Rarity, $"{skin.data.Rarity} skin");

    void Show(TextRef? name, Rarity value, string text)
    {
        var color = Theme.Rarity[(int)value];
        (title.Text, rarity.Text, rarity.Color) = (name, text, Theme.Lighter(color, 0.15f));
        (pearlCount, pearls.Width) = ((int)value, 22 * (int)value);
        pearls.IsShown = pearlCount > 0;
        pearls.Repaint();
    }

    // As many pearls as on the card.
    void PaintPearls(IPainter p, Rect area)
    {
        for (int i = 0; i < pearlCount; i++)
        {
            p.Fill(new Rect(i * 22, 0, 17, 17), Theme.Ink, 9);
            p.Fill(new Rect(i * 22 + 2, 2, 13, 13), Theme.Rarity[pearlCount], 7);
        }
    }
}
