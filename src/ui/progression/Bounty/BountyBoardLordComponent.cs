using Cindermoor.Interop;
using Hollin.Screens;

namespace Orrery.UI;

/// <summary>The lord that a task needs.</summary>
sealed class BountyBoardLordComponent : Part
{
    readonly Icon crown = new("Crown", 26);
    readonly Label rarityText = new(style: Theme.Note);

    public BountyBoardLordComponent()
    {
        Arrangement = Arrangement.Row;
        Background = Theme.Pill;
        Padding = new Edges(14, 8);
        Gap = 8;
        Align = Place.Left;
        Children = [crown, rarityText];
    }

    public void SetInfo(Rarity rarity)
    {
        crown.Color = Theme.Rarity[(int)rarity];
        rarityText.Color = crown.Color;
        rarityText.Text = (rarity == Rarity.Mystic ? Texts.BountyMysticLord : Texts.BountyLord).With(rarity.ToString());
    }
}
