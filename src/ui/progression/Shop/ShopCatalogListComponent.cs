using Hollin.Screens;
using Orrery.Meta;

namespace Orrery.UI;

/// <summary>All offers. Updated when limits or exchange rates change, and after purchases.</summary>
public sealed class ShopCatalogListComponent : ListPart<ShopCatalogItemComponent>
{
    readonly RedrawModule redraw;

    public ShopCatalogListComponent()
        : base(static () => new ShopCatalogItemComponent()) => redraw = AddModule(new RedrawModule(Redraw));

    /// <summary>Gets true if empty.</summary>
    public Action<bool>? EmptyChanged { get; set; }

    public void RefreshItems() => redraw.Request();

    void Redraw()
    {
        var offers = FilterPbpItems(Metagame.shop.GetAvailableShopItems(), Metagame.quests.battlePass.GetCurrentSeason());
        SetItems(offers, (card, offer) => card.SetData(offer, RefreshItems));
        EmptyChanged?.Invoke(offers.Count == 0);
    }

    protected override void OnShowBegin()
    {
        redraw.Follow(Metagame.shop.shopAvailability);
        redraw.Follow(Metagame.tokenChangeRate.cmRate);
    }

    /// <summary>Premium passes come last: only the current one, only while the player lacks it, and only for essence.</summary>
    public static List<ShopItem> FilterPbpItems(IReadOnlyList<ShopItem> items, BattlePassSeason? currentSeason)
    {
        var offers = items.Where(static item => item.reward?.isPremiumBattlePass != true).ToList();
        if (currentSeason is not { premium: false } || !QuestsConfig.instance.TryGetBattlePassSeasonConfig(currentSeason.id, out var look))
            return offers;
        foreach (string sku in look.GetPremiumShopItemSkusForTour(currentSeason.tour))
            offers.AddRange(
                items.Where(item =>
                    item.sku == sku
                    && item.reward?.isPremiumBattlePass == true
                    && Array.Exists(item.priceTypes, static price => price.price.PriceType == Cindermoor.Interop.PriceType.Essence)
                )
            );
        return offers;
    }
}
