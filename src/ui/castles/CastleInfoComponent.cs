using Cindermoor.Interop;
using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>The lords that serve the player, by rarity.</summary>
public sealed class CastleInfoComponent : Part
{
    static readonly Rarity[] rarities = [Rarity.Rare, Rarity.Epic, Rarity.Legendary, Rarity.Mystic];

    readonly Label titleText;
    readonly ListPart<LordComponent> lordList;

    public CastleInfoComponent()
    {
        Arrangement = Arrangement.Row;
        Gap = 22;
        Align = Place.Left;
        Background = Theme.Panel;
        Padding = new Edges(28, 18);
        Children =
        [
            titleText = new Label(style: Theme.Heading)
            {
                Width = 230,
                MaxLines = 2,
                SmallestScale = 0.8f,
                IsBalanced = true,
            },
            lordList = new ListPart<LordComponent>(static () => new LordComponent()) { Arrangement = Arrangement.Row, Gap = 14 },
        ];
    }

    public void SetInfo(Inventory inventory)
    {
        bool hasLords = inventory.lords.Value is { Count: > 0 };
        titleText.Text = hasLords ? Texts.CastleYourLords : Texts.CastleGetLords;
        Tip = hasLords ? Texts.CastleYourLordsText : Texts.CastleGetLordsText;
        lordList.SetItems(rarities, (item, rarity) => item.SetInfo(rarity, inventory.GetLordsCount(rarity, stacked: true)));
    }
}

/// <summary>How many lords of a rarity there are.</summary>
public sealed class LordComponent : Part
{
    readonly Icon background;
    readonly Label count,
        rarity;

    public LordComponent()
    {
        Arrangement = Arrangement.Column;
        Width = 128;
        Gap = 4;
        Align = Place.Top;
        Children = [background = new Icon("Crown", 54), count = new Label(style: Theme.Value), rarity = new Label(style: Theme.Note)];
    }

    public void SetInfo(Rarity lordRarity, int amount)
    {
        count.Text = $"x{amount}";
        rarity.Text = lordRarity.ToString();
        rarity.Color = background.Color = Theme.Rarity[(int)lordRarity];
        Opacity = amount > 0 ? 1 : 0.4f;
    }
}
