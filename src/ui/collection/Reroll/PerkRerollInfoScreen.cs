using System.Globalization;
using Hollin.Screens;
using Cindermoor.Interop;
using Orrery.Configs;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>What a reroll costs, by the card's rarity and by how many perks stay.</summary>
public sealed class PerkRerollInfoScreen : PricesInfoScreen
{
    readonly Label perkRerollInfoText;
    readonly ListPart<PerkRerollInfoItemComponent> items;

    public PerkRerollInfoScreen() : base(Texts.InfoReroll, 1120) => content.Children =
    [
        items = new ListPart<PerkRerollInfoItemComponent>(static () => new PerkRerollInfoItemComponent()) { Arrangement = Arrangement.Row, Gap = 18 },
        perkRerollInfoText = new Label { Width = Length.Fill, Align = Place.Top, IsBalanced = true },
    ];

    /// <summary>By how much each perk that stays raises the price.</summary>
    internal static string LockModifier(Rarity rarity) =>
        ServerConfigs.units?.UnitPerksReroll.FirstOrDefault(row => row.UnitRarity == rarity) is { } row ? ((decimal)row.PerkLockModifier).ToString("0.#", CultureInfo.CurrentCulture) : "1";

    protected override void Redraw()
    {
        items.SetItems(3, (item, i) => item.SetInfo(unitBaseType, Rarity.Epic + i));
        perkRerollInfoText.Text = Texts.InfoRerollText.With(LockModifier(Rarity.Epic));
    }
}

/// <summary>One rarity: prices with none, one and two perks that stay.</summary>
public sealed class PerkRerollInfoItemComponent : Part
{
    readonly RarityColumn column;
    readonly ListPart<ShopItemPriceComponent> prices;

    public PerkRerollInfoItemComponent() => Children =
    [
        column = new RarityColumn(prices = new ListPart<ShopItemPriceComponent>(static () => new ShopItemPriceComponent()) { Arrangement = Arrangement.Column, Gap = 12, Align = Place.Top }),
    ];

    public void SetInfo(int unitType, Rarity rarity)
    {
        column.SetInfo(unitType, rarity);
        prices.SetItems(3, (item, locks) =>
        {
            if (Inventory.GetRerollPrice(rarity, locks) is { } cost)
                item.SetInfo(cost, CurrencyConfig.instance.GetCurrencyIcon(cost.PriceType), isShortFormat: true, coupon: null);
        });
    }
}
