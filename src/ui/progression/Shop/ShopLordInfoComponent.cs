using Cindermoor.Interop;
using Hollin;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The lord that an offer needs.</summary>
public sealed class ShopLordInfoComponent : Part
{
    readonly Icon crown;
    readonly Label textMessage;

    public ShopLordInfoComponent()
    {
        Arrangement = Arrangement.Row;
        Gap = 8;
        Align = Place.Left;
        Padding = new Edges(16, 6);
        Background = Theme.Pill;
        IsHiddenByDefault = true;
        Children = [crown = new Icon("Crown", 22), textMessage = new Label(style: Theme.Note)];
    }

    public void SetData(Rarity rarity)
    {
        textMessage.Text = MessageFor(rarity);
        textMessage.Color = crown.Color = Theme.Rarity[(int)rarity];
    }

    // Nothing is above Mystic.
    public static TextRef MessageFor(Rarity rarity) => Texts.ShopNeedsLord.With(rarity == Rarity.Mystic ? $"{rarity}" : $"{rarity}+");
}
